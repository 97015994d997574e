#!/usr/bin/env python3
"""Draws the signs on the lobby's doors into assets/ui_atlas/lobby."""
import math

from common import star_path
from games import CUP_GOLD, cup
from kit import *

EDGE = 'stroke="#3a1a0c" stroke-width="2.2" stroke-linejoin="round"'


def gift():
    box = rect(11, 28, 42, 29, 4, "url(#r)", EDGE) + rect(7, 19, 50, 13, 4, "#e5484d", EDGE) + rect(27, 20, 10, 36, 0, "url(#y)") + rect(12, 33, 40, 3, 0, "#000", 'opacity=".18"')
    bow = path("M32 19C24 19 12 17 14 9C16 3 28 7 32 19C36 7 48 3 50 9C52 17 40 19 32 19Z", "url(#y)", EDGE) + circle(32, 17, 4.4, GOLD_LIGHT, EDGE)
    save("lobby/gift", 64, 64, f"<defs>{gradient('r', [(0, '#d43b44'), (1, '#8f1f2a')])}{gradient('y', [(0, GOLD_LIGHT), (1, '#e0a02c')])}</defs>" + box + bow)


def ball():
    """A football: a black patch in the middle, five at the rim."""
    def patch(x, y, r, turn):
        return "M" + "L".join(f"{num(x + r * math.sin(turn + math.tau * i / 5))} {num(y - r * math.cos(turn + math.tau * i / 5))}" for i in range(5)) + "Z"
    rim = [math.tau * i / 5 for i in range(5)]
    seams = "".join(f"M{num(32 + 8 * math.sin(a))} {num(32 - 8 * math.cos(a))}L{num(32 + 18 * math.sin(a))} {num(32 - 18 * math.cos(a))}" for a in rim)
    patches = patch(32, 32, 9, 0) + "".join(patch(32 + 25 * math.sin(a), 32 - 25 * math.cos(a), 9, a + math.pi) for a in rim)
    save("lobby/ball", 64, 64, f"<defs>{radial('w', [(0, '#ffffff'), (.7, '#eceff0'), (1, '#b4bcc0')], .4, .34, .7)}<clipPath id=\"c\"><circle cx=\"32\" cy=\"32\" r=\"26\"/></clipPath></defs>"
         + circle(32, 32, 26, "url(#w)") + f'<g clip-path="url(#c)">{line(seams, INK, 2)}{path(patches, INK)}</g>' + circle(32, 32, 26, "none", EDGE))


def ticket():
    body = path("M8 20H56V27A6 6 0 0 0 56 38V46H8V38A6 6 0 0 0 8 27Z", "url(#y)", EDGE) + line("M44 24V42", "#8a5a18", 2, 'stroke-dasharray="2.5 4.5"') + path(star_path(26, 33, 9.5, 4.3), "#b3202f")
    save("lobby/ticket", 64, 64, f"<defs>{gradient('y', [(0, '#fff0b8'), (1, '#eab040')])}</defs><g transform=\"rotate(-14 32 33)\">{body}</g>")


def video():
    body = rect(6, 13, 52, 36, 7, "url(#b)", EDGE) + rect(11, 18, 42, 26, 3, "#fff", 'opacity=".12"') + path("M26 22L41 31L26 40Z", "#fff6e2", 'stroke="#fff6e2" stroke-width="3" stroke-linejoin="round"')
    save("lobby/video", 64, 64, f"<defs>{gradient('b', [(0, '#4b78c9'), (1, '#22407f')])}{gradient('y', [(0, GOLD_LIGHT), (1, '#d99526')])}</defs>" + body
         + circle(49, 47, 11, "url(#y)", EDGE) + path(star_path(49, 47, 6, 2.8), "#8a5a18"))


def main():
    save("lobby/cup", 64, 64, f'<defs>{CUP_GOLD}</defs><g transform="translate(-11.5 -12) scale(.29 .27)">{cup()}</g>')
    for draw in (gift, ball, ticket, video):
        draw()


if __name__ == "__main__":
    main()
