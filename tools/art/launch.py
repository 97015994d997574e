#!/usr/bin/env python3
"""Draws what the launch scene shows into assets/ui_atlas/launch."""
from kit import *
from table import room


def table():
    """The near half of a round table, as seen from the player's chair."""
    defs = (radial("tf", [(0, "#2c9470"), (.55, "#1a6a4e"), (1, "#0c3a2a")], .5, .12, .62)
            + gradient("tw", [(0, "#b07a4c"), (.12, "#7d4c2e"), (1, "#2b150c")]) + radial("ts", [(0, ("#000", .55)), (.8, ("#000", .4)), (1, ("#000", 0))]))
    oval = lambda cy, rx, ry, fill, extra="": f'<ellipse cx="512" cy="{cy}" rx="{rx}" ry="{ry}" fill="{fill}" {extra}/>'
    return (f"<defs>{defs}</defs>" + oval(632, 1040, 368, "url(#ts)") + oval(632, 1000, 352, "url(#tw)") + oval(632.8, 999, 351, "none", 'stroke="#e0ac74" stroke-width="1.6" opacity=".7"')
            + oval(640, 962, 336, GOLD_DARK) + oval(642, 959, 335, "#23110a") + oval(646, 955, 334, "url(#tf)")
            + oval(654, 880, 312, "none", 'stroke="#f3dfa4" stroke-width="1.6" opacity=".3"'))


def effects():
    """Four suits around a badge; one after the other is lit."""
    places = (("Spades", 32, 17), ("Hearts", 47, 32), ("Clubs", 32, 47), ("Diamonds", 17, 32))
    for lit in range(4):
        body = (f"<defs>{gradient('w', [(0, '#7d4c2e'), (1, '#2b150c')])}{radial('g', [(0, ('#ffd667', .9)), (1, ('#ffd667', 0))])}</defs>"
                + circle(32, 33.5, 30, "#140a05", 'opacity=".4"') + circle(32, 32, 29.5, "url(#w)", f'stroke="{GOLD}" stroke-width="2"'))
        for i, (name, x, y) in enumerate(places):
            if i == lit:
                body += circle(x, y, 13, "url(#g)")
            body += suit(name, x, y, 17 if i == lit else 13, "#fff0b8" if i == lit else "#b98455")
        save(f"launch/effect_{lit + 1}", 64, 64, body)


if __name__ == "__main__":
    room("launch/room", (150, 874), table())
    effects()
