#!/usr/bin/env python3
"""Draws the lobby's tiles into assets/ui_atlas/games, one for each game; the foot of a tile is kept free for its name."""
import io
import math
import os
import shutil
import subprocess

import deck
from common import CHIPS, COIN_DEFS, chip_face, coin_face, flat_chip, pile, soft
from kit import *
from PIL import Image

W, H = 300, 380
FOOT = 306
MOVING = {}  # the parts of the lobby's pictures and their boxes


def mini(name, rank, x, y, turn=0, scale=1.0):
    """A small card: big index and one large sign, or a whole court portrait for faces."""
    color = SUIT_COLOR[name]
    text = text_path(rank, 17, 34, 33 if rank != "10" else 31, "lato", stretch=.78 if rank == "10" else 1, track=-1 if rank == "10" else 0)
    body = (rect(-50, -68, 100, 140, 10, "#0a0503", 'opacity=".28"') + rect(-50, -70, 100, 140, 10, "#fdf7e8", 'stroke="#a8946c" stroke-width="1.2"')
            + f'<g transform="translate(-50 -70)">{path(text, color)}{suit(name, 17, 50, 21)}</g>' + suit(name, 12, 20, 62))
    return f'<g transform="translate({num(x)} {num(y)}) rotate({num(turn)}) scale({num(scale)})">{body}</g>'


def portrait(name, rank, x, y, scale, flip=False):
    c = dict(deck.COURT[name])
    if rank == "K" and name == "Hearts":
        c["hair"] = "#e9e2d4"
    c["brow"], c["sheen"] = ("#8b8072", "#c4b8a2") if c["hair"] == "#e9e2d4" else ("#3a241a", "#6b5648")
    behind, front = {"K": deck.king, "Q": deck.queen, "J": deck.jack}[rank](name, c)
    return f'<g transform="translate({x} {y}) scale({-scale if flip else scale} {scale})">{behind}{deck.robe(c, rank)}{front}</g>'


def fan(cards, x, y, radius, spread, scale, first=0, count=None):
    """Cards held in a hand, around a point below them; of all these cards, some."""
    out = ""
    for i, (name, rank) in list(enumerate(cards))[first:first + (count or len(cards))]:
        a = (i - (len(cards) - 1) / 2) * spread
        out += mini(name, rank, x + radius * math.sin(math.radians(a)), y - radius * math.cos(math.radians(a)), a, scale)
    return out


def rays(x, y, color, opacity, count=18):
    body = "".join(f"M{x} {y}L{num(x + 420 * math.cos(a))} {num(y + 420 * math.sin(a))}L{num(x + 420 * math.cos(a + math.pi / count))} {num(y + 420 * math.sin(a + math.pi / count))}Z"
                   for a in (math.tau * i / count for i in range(count)))
    return path(body, color, f'opacity="{opacity}"')


def crop(body):
    """The box that a drawing fills; a part may reach over the tile's edge, and move."""
    ROOM = 60
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{-ROOM} {-ROOM} {W + 2 * ROOM} {H + 2 * ROOM}" width="{W + 2 * ROOM}" height="{H + 2 * ROOM}">{body}</svg>'
    png = subprocess.run(["rsvg-convert"], input=svg.encode(), capture_output=True, check=True).stdout
    left, top, right, bottom = Image.open(io.BytesIO(png)).getbbox()
    return left - ROOM - 1, top - ROOM - 1, right - left + 2, bottom - top + 2


EDGE = (rect(15, 13, 270, 346, 20, "none", f'stroke="{GOLD}" stroke-width="2.4"') + line(f"M70 {FOOT - 2}H230", GOLD, 1.2, 'opacity=".55"')
        + path(f"M150 {FOOT - 8}L156 {FOOT - 2}L150 {FOOT + 4}L144 {FOOT - 2}Z", GOLD))


def tile(name, light, mid, dark, parts, defs=""):
    """Wood frame with a gold line, lit ground, a dark foot for the name. Parts with a name are also drawn each for itself, for the lobby's moving
    picture; a text alone belongs to the ground."""
    parts = [part if isinstance(part, tuple) else ("", part) for part in ([parts] if isinstance(parts, str) else parts)]
    clip = '<clipPath id="t"><rect x="15" y="13" width="270" height="346" rx="20"/></clipPath>'
    defs = (f"<defs>{radial('g', [(0, light), (.55, mid), (1, dark)], .5, .4, .72)}{gradient('w', [(0, '#8a5735'), (1, '#341b10')])}"
            + gradient("k", [(0, (dark, 0)), (.45, (dark, .93)), (1, dark)]) + f"{clip}{defs}</defs>")
    back = (soft(10, 14, 280, 352, 26, 8, .5) + rect(7, 5, 286, 362, 28, "url(#w)") + rect(9, 7, 282, 358, 26, "none", 'stroke="#c48f60" stroke-width="1.4" opacity=".6"')
            + f'<g clip-path="url(#t)">{rect(15, 13, 270, 346, 0, "url(#g)")}{rays(150, 150, light, .22)}')
    foot = rect(15, 268, 270, 92, 0, "url(#k)") + "</g>"
    save(f"games/{name}", W, H, defs + back + "".join(art for _, art in parts) + foot + EDGE)

    moving = [part for part in parts if part[0]]
    if not moving:
        return
    save(f"lobby_items/{name}", W, H, defs + back + "".join(art for part, art in parts if not part) + "</g>", scale=1)
    boxes = []
    for part, art in moving:
        own = defs if "url(#" in art else ""
        x, y, w, h = crop(own + art)
        boxes.append(f'{{ "{part}", {x}, {y}, {w}, {h} }}')
        save(f"lobby_items/{name}_{part}", w, h, f'{own}<g transform="translate({-x} {-y})">{art}</g>')
    MOVING[name] = f'{name} = {{ dark = "{dark}", {", ".join(boxes)} }}'


def front():
    """What lies over the moving parts of every game: the frame, and the foot, which each game colours."""
    ring = path("M35 5H265A28 28 0 0 1 293 33V339A28 28 0 0 1 265 367H35A28 28 0 0 1 7 339V33A28 28 0 0 1 35 5ZM35 13A20 20 0 0 0 15 33V339A20 20 0 0 0 35 359H265A20 20 0 0 0 285 339V33A20 20 0 0 0 265 13Z", "url(#w)", 'fill-rule="evenodd"')
    save("lobby_items/frame", W, H, f"<defs>{gradient('w', [(0, '#8a5735'), (1, '#341b10')])}</defs>" + ring + rect(9, 7, 282, 358, 26, "none", 'stroke="#c48f60" stroke-width="1.4" opacity=".6"') + EDGE)
    save("lobby_items/foot", 270, 92, f"<defs>{gradient('k', [(0, ('#fff', 0)), (.45, ('#fff', .93)), (1, '#fff')])}</defs>" + rect(0, 0, 270, 92, 0, "url(#k)"))


def rummy13():
    run = [("Spades", r) for r in ("3", "4", "5", "6")] + [("Hearts", r) for r in ("9", "10", "J")] + [("Clubs", r) for r in ("7", "8", "9")] + [(s, "K") for s in ("Diamonds", "Clubs", "Hearts")]
    tile("rummy13", "#2f9a76", "#17614a", "#07261c", [("jester", f'<g transform="translate(150 122) scale(2.1)">{deck.jester().replace("#1f6b4a", "#2c7fb8")}</g>'),
                                                  *((part, fan(run, 157, 470, 236, 4.2, .7, first, count)) for part, first, count in (("spades", 0, 4), ("hearts", 4, 3), ("clubs", 7, 3), ("kings", 10, 3)))])


def gin():
    hand = [("Hearts", "4"), ("Hearts", "5"), ("Hearts", "6"), ("Hearts", "7"), ("Clubs", "Q"), ("Spades", "Q"), ("Diamonds", "Q"), ("Spades", "A"), ("Spades", "2"), ("Spades", "3")]
    sprig = line("M150 128C146 92 132 66 104 46M146 104C160 84 176 72 204 62M149 120C130 112 116 108 96 110", "#3f6b3a", 3.4)
    for x0, y0, x1, y1, n in ((148, 112, 104, 46, 9), (148, 102, 204, 62, 8), (146, 120, 96, 110, 6)):
        for i in range(1, n + 1):
            x, y = x0 + (x1 - x0) * i / n, y0 + (y1 - y0) * i / n
            a = math.degrees(math.atan2(y1 - y0, x1 - x0))
            sprig += "".join(path("M0 0Q10-4 21 0Q10 4 0 0Z", ("#7fbf73", "#5a9c5a")[i % 2], f'transform="translate({num(x)} {num(y)}) rotate({num(a + t)})"') for t in (-48, 48))
    berries = "".join(circle(x, y, r, "#3c4f96", 'stroke="#25336a" stroke-width="1.4"') + circle(x - r * .3, y - r * .35, r * .28, "#b9c6f2") for x, y, r in ((136, 86, 10), (158, 96, 11), (142, 108, 10), (176, 82, 8.5), (120, 72, 8)))
    tile("gin", "#6fa7c9", "#2c6288", "#0a2233", [("sprig", sprig + berries), *((part, fan(hand, 154, 440, 236, 5.1, .82, first, count)) for part, first, count in (("hearts", 0, 4), ("queens", 4, 3), ("spades", 7, 3)))])


def rummy500():
    digits = text_path("500", 150, 122, 104, "serif", track=-1)
    sign = (path(digits, "#2a1004", 'transform="translate(0 6)" stroke="#2a1004" stroke-width="9" stroke-linejoin="round"') + path(digits, "#fff6e2", 'stroke="#7c3410" stroke-width="8" stroke-linejoin="round"') + path(digits, "url(#d)"))
    rows = fan([("Diamonds", "8"), ("Diamonds", "9"), ("Diamonds", "10")], 104, 392, 190, 10.5, .84) + fan([("Clubs", "A"), ("Hearts", "A"), ("Spades", "A")], 204, 408, 176, 12, .84)
    tile("rummy500", "#f2a154", "#b95a22", "#3d1608", sign + rows, gradient("d", [(0, "#ffe28c"), (.5, "#f0a92e"), (.52, "#d98719"), (1, "#ffd56c")]))


def malay():
    def hibiscus(x, y, r, turn):
        out = "".join(path(f"M0 0C{-r * .62:.1f} {-r * .3:.1f} {-r * .62:.1f} {-r:.1f} {-r * .12:.1f} {-r * .96:.1f}Q0 {-r * 1.1:.1f} {r * .14:.1f} {-r * .96:.1f}C{r * .62:.1f} {-r:.1f} {r * .62:.1f} {-r * .3:.1f} 0 0Z", "#e8364a",
                           f'stroke="#9c1428" stroke-width="1.4" transform="rotate({i * 72})"') + line(f"M0 {-r * .2:.1f}V{-r * .74:.1f}", "#ff9a94", 1.6, f'transform="rotate({i * 72})"') for i in range(5))
        out += circle(0, 0, r * .2, "#8c1024") + line(f"M0 0Q{r * .2:.1f} {r * .3:.1f} {r * .62:.1f} {r * .5:.1f}", "#ffd977", 4.4) + "".join(circle(r * k, r * (k * .72 + s), 2.5, "#fff0a8") for k, s in ((.42, .14), (.5, .02), (.6, .14), (.66, -.02), (.7, .08)))
        return f'<g transform="translate({x} {y}) rotate({turn})">{out}</g>'
    leaf = lambda x, y, t, s, c: f'<g transform="translate({x} {y}) rotate({t}) scale({s})">' + path("M0 0C-26-26-22-74 0-104C22-74 26-26 0 0Z", c, 'stroke="#0f4a38" stroke-width="1.6"') + line("M0-4V-92M0-24L-12-38M0-24L12-38M0-46L-13-60M0-46L13-60M0-66L-9-78M0-66L9-78", "#bfe8b0", 1.6, 'opacity=".6"') + "</g>"
    leaves = "".join(leaf(*l) for l in ((70, 130, -64, .9, "#2c8a5c"), (96, 116, -24, 1, "#3ba06a"), (204, 118, 22, 1, "#2c8a5c"), (232, 132, 60, .9, "#3ba06a"), (150, 104, 2, .86, "#23744e")))
    sevens = [("Hearts", "7"), ("Spades", "7"), ("Clubs", "7"), ("Diamonds", "7")]
    cards = [(f"card{i + 1}", fan(sevens, 146, 424, 208, 13, .9, i, 1)) for i in range(4)]
    tile("malay", "#3fb8a4", "#12766e", "#04302e", [leaves, *cards, ("flower1", hibiscus(112, 106, 44, -14)), ("flower2", hibiscus(192, 102, 38, 24)), ("flower3", hibiscus(152, 68, 30, 4))])


def teenpatti():
    def marigold(x, y, r, a, b):
        return "".join(circle(x + q * r * math.cos(t), y + q * r * math.sin(t), r * .24, color, f'stroke="{b}" stroke-width=".8"')
                       for q, n, color in ((.8, 12, a), (.46, 8, "#ffc04a"), (0, 1, "#ffd977")) for t in (math.tau * i / n for i in range(n)))
    garland = "".join(marigold(150 + 128 * k / 5, 38 + 34 * (1 - (k / 5) ** 2), 14, *(("#f7a12c", "#c4661a") if k % 2 else ("#f2701f", "#a83c10"))) for k in range(-5, 6))
    aces = [(f"card{i + 1}", fan([("Diamonds", "A"), ("Spades", "A"), ("Hearts", "A")], 148, 420, 246, 14, 1.08, i, 1)) for i in range(3)]
    glow = f'<ellipse cx="150" cy="248" rx="60" ry="52" fill="url(#h)"/>'
    flame = (path("M150 216C138 236 136 250 150 256C164 250 162 236 150 216Z", "#ffb52e") + path("M150 230C144 242 144 250 150 254C156 250 156 242 150 230Z", "#fff3c0"))
    lamp = (path("M98 252Q150 266 202 252Q194 290 150 290Q106 290 98 252Z", "#c4602a", 'stroke="#6d2a10" stroke-width="1.8"') + f'<ellipse cx="150" cy="254" rx="52" ry="7" fill="#7c3414"/>' + path("M150 254V240", "none", 'stroke="#3a1a0a" stroke-width="2"')
            + "".join(circle(x, 271 + abs(x - 150) ** 2 * -.0028, 3, GOLD_LIGHT) for x in range(114, 188, 12)))
    tile("teenpatti", "#c34a86", "#7d1f52", "#2f0a20", [("garland", garland), *aces, ("glow", glow), ("lamp", lamp), ("flame", flame)], radial("h", [(0, ("#ffe9a0", .95)), (.5, ("#ffb33c", .4)), (1, ("#ffb33c", 0))]))


def texas():
    hat = (f'<ellipse cx="0" cy="18" rx="112" ry="15" fill="#2a0f06" opacity=".35"/>' + path("M-58 8C-60-40-46-64-26-62Q-10-60 0-52Q10-60 26-62C46-64 60-40 58 8Q0 22-58 8Z", "#a4673a") + path("M8-56Q14-61 26-62C46-64 60-40 58 8Q38 14 20 15Q34-22 8-56Z", "#6d3f20", 'opacity=".5"')
           + path("M-59 0Q0 16 59 0L58 13Q0 28-58 13Z", "#4a2412") + path("M-112-8C-92 0-72 6-58 8Q0 26 58 8C72 6 92 0 112-8C104 24 56 34 0 34S-104 24-112-8Z", "#b87746", 'stroke="#5f3418" stroke-width="1.6"')
           + line("M-100 5C-70 24-30 28 0 28S70 24 100 5", "#e3ad78", 1.6, 'opacity=".7"') + path(star(0, 14, 11), GOLD, f'stroke="{GOLD_DARK}" stroke-width="1.4"') + line("M0-50Q-4-36 0-22", "#6d3f20", 2.6))
    stacks = "".join(flat_chip(x, base - 7 * i, *CHIPS[c]) for x, base, n, c in ((58, 268, 9, "blue"), (242, 266, 7, "black"), (92, 284, 5, "red"), (206, 286, 4, "purple")) for i in range(n))
    tile("texas", "#d6604a", "#8c2526", "#300a0c", [("ace", mini("Spades", "A", 112, 212, -9, 1.16)), ("king", mini("Hearts", "K", 186, 214, 9, 1.16)), ("stacks", stacks),
                                                  ("chip", chip_face(150, 274, 25, *CHIPS["green"])), ("hat", f'<g transform="translate(152 88) rotate(-5) scale(.95)">{hat}</g>')])


def star(x, y, r):
    from common import star_path
    return star_path(x, y, r, r * .45)


def redblack():
    half = path("M15 13H190L110 359H15Z", "#b3202f") + path("M190 13H285V359H110Z", "#23283a") + rays(150, 150, "#fff", .05, 16)
    left = f'<clipPath id="l"><path d="M15 13H188L108 359H15Z"/></clipPath><clipPath id="q"><path d="M192 13H285V359H112Z"/></clipPath>'
    red = f'<g clip-path="url(#l)">{portrait("Hearts", "K", 88, 150, 2.3)}</g>'
    black = f'<g clip-path="url(#q)">{portrait("Spades", "K", 218, 176, 2.3, True)}</g>'
    bolt = line("M191 10L111 362", GOLD_DARK, 8) + line("M191 10L111 362", GOLD_LIGHT, 4)
    vs = circle(150, 262, 27, "#2a1209", f'stroke="{GOLD}" stroke-width="3.4"') + path(text_path("VS", 149.5, 272.5, 28, "serif"), GOLD_LIGHT)
    tile("redblack", "#7c2a38", "#4a1a26", "#12101a", [half, ("red", red), ("black", black), ("bolt", bolt), ("vs", vs)], left)


def private():
    heads = "".join(portrait(name, rank, x, y, s) for name, rank, x, y, s in (("Clubs", "J", 74, 140, 1.5), ("Diamonds", "Q", 226, 140, 1.5)))
    table = (f'<ellipse cx="150" cy="268" rx="150" ry="62" fill="#2b150b"/><ellipse cx="150" cy="258" rx="150" ry="62" fill="#8a5735"/><ellipse cx="150" cy="256" rx="132" ry="50" fill="#1f7355" stroke="{GOLD}" stroke-width="2.4"/>')
    lock = line("M126 196V170A24 24 0 0 1 174 170V196", "#dfe5ea", 13) + rect(106, 190, 88, 70, 14, "url(#y)", f'stroke="{GOLD_DARK}" stroke-width="3"') + circle(150, 219, 9, "#43260f") + path("M146 222H154L157 243H143Z", "#43260f")
    tile("private", "#58a98c", "#1f6250", "#08251d", heads + table + lock, gradient("y", [(0, GOLD_LIGHT), (1, "#d99526")]))


CUP_GOLD = gradient("y", [(0, "#fff0b0"), (.5, "#f6c244"), (1, "#d08a1c")], 0, 0, 1, 1)


def cup():
    return (line("M92 84H56C56 132 76 150 110 154M208 84H244C244 132 224 150 190 154", GOLD_DARK, 17) + line("M92 84H56C56 132 76 150 110 154M208 84H244C244 132 224 150 190 154", GOLD, 10)
           + path("M84 62H216V120C216 172 188 190 164 194V224H192V250H108V224H136V194C112 190 84 172 84 120Z", "url(#y)", f'stroke="{GOLD_DARK}" stroke-width="4" stroke-linejoin="round"')
           + path("M98 72H118V130C118 156 126 172 136 182C108 174 98 152 98 120Z", "#fff", 'opacity=".4"') + rect(94, 246, 112, 26, 6, "#6d4128", 'stroke="#2c180e" stroke-width="3"'))


def tournament():
    tile("tournament", "#6f86e0", "#2f3f96", "#0d1436", [("cup", cup()), ("star", path(star(150, 122, 36), "#fff6d6", f'stroke="{GOLD_DARK}" stroke-width="3"'))], CUP_GOLD)


def pool():
    heap = f'<g transform="translate(30 66) scale(1.62)">{pile([(52, 66, 9), (96, 68, 7), (28, 84, 5), (76, 86, 6), (120, 86, 4), (52, 104, 3), (98, 104, 2)])}</g>'
    tile("pool", "#e6b04a", "#9a5f16", "#321a05", heap + coin_face(150, 62, 32) + coin_face(72, 92, 17, .6) + coin_face(232, 84, 20, .75), COIN_DEFS)


def main():
    for draw in (rummy13, gin, rummy500, malay, teenpatti, texas, redblack, private, tournament, pool):
        draw()
    front()
    with open(os.path.join(ROOT, "../prefab/shared/game_parts.lua"), "w", encoding="utf-8") as out:
        out.write("-- Drawn by tools/art/games.py: the moving parts of the games' pictures, from back to front, and where they stand.\nreturn {\n"
                  + "".join(f"    {parts},\n" for parts in MOVING.values()) + "}\n")
    # the same by number, for a lobby without a moving picture
    os.makedirs(os.path.join(ROOT, "high_quality"), exist_ok=True)
    for i, name in enumerate(("rummy13", "gin", "rummy500", "rummy500", "teenpatti", "private", "pool", "redblack")):
        shutil.copy(os.path.join(ROOT, f"games/{name}.svg"), os.path.join(ROOT, f"high_quality/item_{i + 1}.svg"))


if __name__ == "__main__":
    main()
