#!/usr/bin/env python3
"""The places on the card table: writes assets/config/scene3dPos.txt, in the order of e3DPos (src/table/scene.h).

Lengths are design pixels on the table: x to the right, y away from the player, up. The felt is that of TableModel."""
import json
import math
import pathlib

FELT, ROUND, RIM, UNIT = (520, 290), 2.5, 74, 300
SEATS = [187, 131, 90, 49, -7]  # places 1 to 5, clockwise; 0 degrees is the right


def edge(degrees, out=0.0):
    a = math.radians(degrees)
    c, s = math.cos(a), math.sin(a)
    p = [FELT[0] * math.copysign(abs(c) ** (2 / ROUND), c), FELT[1] * math.copysign(abs(s) ** (2 / ROUND), s)]
    n = [math.copysign(abs(p[i] / FELT[i]) ** (ROUND - 1), p[i]) / FELT[i] for i in (0, 1)]
    length = math.hypot(*n)
    return [p[i] + n[i] / length * out for i in (0, 1)]


def flat(at, turn=0.0, up=0.0):
    """Lies on the table, to be read by the player, turned counter-clockwise."""
    h, q = math.radians(turn) / 2, math.sqrt(.5)
    return {"pos": dict(zip("xyz", (round(v / UNIT, 4) for v in (at[0], up, at[1])))),
            "rot": dict(zip("xyzw", (round(v, 5) for v in (q * math.cos(h), -q * math.sin(h), q * math.sin(h), q * math.cos(h)))))}


def seat_turn(degrees):
    x, y = edge(degrees)
    return math.degrees(math.atan2(-x, y)) * -.5


STOCK, WILD, PILE, MIDDLE = (-92, 28), (-178, 28), (96, 28), (0, -140)
places = [flat(p) for p in (STOCK, WILD, PILE, PILE, MIDDLE)]
places += [flat(edge(d, RIM * .5), up=64) for d in SEATS]
places += [flat((0, -150)), flat((285, -172))]
places += [flat(edge(d, -86), seat_turn(d)) for d in SEATS]
# The chips of a seat lie where no name plate hides them, the amount just below.
places += [flat(p) for p in ((-150, -170), edge(201, -60), (-318, 14), (212, -34), (322, 14), edge(-21, -60))]
places += [flat((-594, -364)), flat((594, 364)), flat((0, 0), up=.5)]
target = pathlib.Path(__file__).parents[2] / "assets/config/scene3dPos.txt"
target.write_text('{"mPoses": [\n' + ",\n".join(json.dumps(p) for p in places) + "\n]}\n")
