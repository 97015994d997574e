#!/usr/bin/env python3
"""Draws the red versus black table into assets/ui_atlas/redblack."""
import math

from common import CHIPS, soft, star_path
from kit import *

ORDER = ("green", "blue", "red", "purple", "black")
SIDES = {"black": ("#3d4a63", "#222b3f", "#0c1120"), "red": ("#b53443", "#7d1d2b", "#3a0a14"), "luck": ("#2c8a68", "#17604a", "#06281e")}


def blank_chip(x, y, r, color, dark):
    """A chip with room for its value."""
    inset = "".join(f'<path d="M-6.6-35.2A35.8 35.8 0 0 1 6.6-35.2L5.2-28A28.6 28.6 0 0 0-5.2-28Z" fill="#fff6e2" transform="rotate({i * 45})"/>' for i in range(8))
    body = (circle(0, 0, 35, color, f'stroke="{dark}" stroke-width="2"') + inset + circle(0, 0, 28, dark) + circle(0, 0, 26.4, "none", 'stroke="#ffe49a" stroke-width="1.2"')
            + circle(0, 0, 24.6, color) + path("M-31-12A33 33 0 0 1 12-31L10-26A28 28 0 0 0-26-10Z", "#fff", 'opacity=".3"'))
    return f'<g transform="translate({num(x)} {num(y)}) scale({num(r / 36)})">{body}</g>'


def chips():
    for i, name in enumerate(ORDER):
        color, dark = CHIPS[name]
        save(f"redblack/chip{i}", 100, 104, circle(50, 55, 46, "#000", 'opacity=".35"') + circle(50, 53, 47, dark) + blank_chip(50, 49, 47, color, dark))
        sign = list(SUITS)[i % 4]
        save(f"redblack/coin{i}", 48, 48, circle(25, 27, 20.5, "#000", 'opacity=".32"') + circle(24, 25.4, 20.5, dark) + blank_chip(24, 23, 20.8, color, dark) + suit(sign, 24, 23, 15, "#fff6e2"))
    dashes = "".join(path("M0-53L7-44H-7Z", GOLD_LIGHT, f'transform="translate(60 60) rotate({a})"') for a in range(0, 360, 45))
    save("redblack/choose", 120, 120, circle(60, 60, 53, "none", f'stroke="{GOLD}" stroke-width="3.4"') + dashes)
    save("redblack/chosen", 136, 136, f"<defs>{radial('g', [(.55, ('#ffd75e', .95)), (1, ('#ffcf4d', 0))])}</defs>" + circle(68, 68, 68, "url(#g)"))


def table():
    wood = gradient("w", [(0, "#a76e45"), (.3, "#70432a"), (1, "#2f180e")])
    felt = gradient("f", [(0, "#125040"), (.5, "#186350"), (1, "#0e4234")])
    save("redblack/table", 240, 240, f"<defs>{wood}{felt}</defs>" + soft(12, 18, 216, 206, 74, 10, .55, "#050201") + rect(8, 6, 224, 222, 78, "#1d0e07")
         + rect(8, 4, 224, 218, 78, "url(#w)") + rect(11, 7, 218, 212, 75, "none", 'stroke="#e0a973" stroke-width="2" opacity=".55"')
         + rect(28, 23, 184, 180, 60, "#1b0c06") + rect(30, 25, 180, 176, 58, GOLD_DARK) + rect(32.5, 27.5, 175, 171, 56, "url(#f)")
         + "".join(rect(33 + i, 28 + i, 174 - 2 * i, 170 - 2 * i, 55 - i, "none", f'stroke="#03140e" stroke-width="1.6" opacity="{num(.4 * (1 - i / 12) ** 1.5)}"') for i in range(12)), (96, 96, 96, 96))
    save("redblack/room", 640, 360, "<defs>" + radial("r", [(0, "#6a2a2a"), (.55, "#3a1518"), (1, "#14070a")], .5, .35, .75) + "</defs>" + rect(0, 0, 640, 360, 0, "url(#r)")
         + "".join(suit(("Spades", "Hearts")[(x + y) % 2], 32 + x * 64, 30 + y * 60, 22, "#ffd9a8", extra=' opacity=".045"') for x in range(10) for y in range(6)), scale=1.6)


def areas():
    for name, (light, mid, dark) in SIDES.items():
        defs = gradient("a", [(0, light), (.5, mid), (1, dark)])
        save(f"redblack/area_{name}", 96, 96, f"<defs>{defs}</defs>" + rect(2, 2, 92, 92, 24, "#04140e", 'opacity=".5"') + rect(3, 3, 90, 88, 23, "url(#a)", f'stroke="{GOLD_DARK}" stroke-width="2"')
             + rect(8, 8, 80, 78, 18, "none", 'stroke="#ffe8b0" stroke-width="1.2" opacity=".35"'), (30, 30, 30, 30))
    glow = "".join(rect(16 - i, 16 - i, 88 + 2 * i, 86 + 2 * i, 23 + i, "none", f'stroke="#ffd75e" stroke-width="2" opacity="{num(.55 * (1 - i / 14) ** 1.6)}"') for i in range(14))
    save("redblack/light", 120, 120, glow + rect(16, 16, 88, 86, 23, "#ffe49a", 'opacity=".16"') + rect(16, 16, 88, 86, 23, "none", f'stroke="{GOLD_LIGHT}" stroke-width="5"'), (44, 44, 44, 44))


def medal(target, size, colors, sign):
    light, mid, dark = colors
    c = size / 2
    defs = radial("m", [(0, light), (.7, mid), (1, dark)], .4, .32, .75) + gradient("g", [(0, GOLD_LIGHT), (.5, "#d9962a"), (1, "#80520f")])
    save(target, size, size, f"<defs>{defs}</defs>" + circle(c, c + size * .03, c * .95, "#000", 'opacity=".35"') + circle(c, c, c * .94, "url(#g)") + circle(c, c, c * .8, "url(#m)", 'stroke="#4a2d08" stroke-width="1"') + sign(c, size))


def medals():
    medal("redblack/black", 76, SIDES["black"], lambda c, s: suit("Spades", c, c, s * .44, "#f4ead2"))
    medal("redblack/red", 76, SIDES["red"], lambda c, s: suit("Hearts", c, c, s * .42, "#fff0e0"))
    medal("redblack/luck", 76, SIDES["luck"], lambda c, s: path(star_path(c, c, s * .27, s * .115), GOLD_LIGHT, f'stroke="{GOLD_DARK}" stroke-width="1"'))
    for name, sign in (("black", "Spades"), ("red", "Hearts")):
        save(f"redblack/mark_{name}", 150, 150, suit(sign, 75, 75, 140, "#ffffff", extra=' opacity=".09"'))
    save("redblack/mark_luck", 150, 150, path(star_path(75, 79, 72, 31), "#fff", 'opacity=".09"'))
    save("redblack/star", 64, 60, path(star_path(32, 32, 29, 13), GOLD, 'stroke="#7c4c0c" stroke-width="2.4" stroke-linejoin="round"') + path(star_path(32, 31, 20, 9), GOLD_LIGHT))
    defs = gradient("c", [(0, "#7a4a2c"), (1, "#2d170e")])
    people = "".join(circle(x, y, r, f) + path(f"M{x - 1.7 * r} {y + 3.2 * r}a{1.7 * r} {1.9 * r} 0 0 1 {3.4 * r} 0Z", f) for x, y, r, f in ((32, 44, 8, "#dcb98c"), (78, 44, 8, "#dcb98c"), (55, 42, 11, "#fff6e2")))
    save("redblack/crowd", 110, 110, f"<defs>{defs}</defs>" + circle(55, 58, 51, "#000", 'opacity=".35"') + circle(55, 55, 51, "url(#c)", f'stroke="{GOLD_DARK}" stroke-width="3"') + people)


def rates():
    for name in ("black", "red"):
        light, mid, dark = SIDES[name]
        save(f"redblack/rate_{name}", 40, 26, f"<defs>{gradient('a', [(0, light), (1, mid)])}</defs>" + rect(0, 0, 40, 26, 5, "#120a06") + rect(2, 2, 36, 21, 4, "url(#a)") + rect(4, 4, 32, 3, 1.5, "#fff", 'opacity=".2"'), (9, 9, 9, 9))
    save("redblack/clock", 92, 92, f"<defs>{radial('c', [(0, '#4a1d1d'), (1, '#1d0b0c')])}</defs>" + circle(46, 46, 45, "url(#c)"))


def versus():
    for name, flip in (("black", 1), ("red", -1)):
        light, mid, dark = SIDES[name]
        defs = gradient("v", [(0, light), (.5, mid), (1, dark)])
        shape = "M-4 14H672L604 206H-4Z" if flip > 0 else "M684 14H76L8 206H684Z"
        sign = suit("Spades" if flip > 0 else "Hearts", 470 if flip > 0 else 210, 110, 140, "#fff6e2")
        save(f"redblack/versus_{name}", 680, 220, f"<defs>{defs}</defs>" + path(shape, "#000", 'opacity=".35" transform="translate(0 8)"') + path(shape, "url(#v)", f'stroke="{GOLD}" stroke-width="4"') + sign,
             (20, 8, 340, 8) if flip > 0 else (340, 8, 20, 8))
    letters = text_path("VS", 80, 112, 96, "serif")
    save("redblack/versus", 160, 150, path(letters, "#2a0f06", 'stroke="#2a0f06" stroke-width="16" stroke-linejoin="round"') + f"<defs>{gradient('t', [(0, '#fff3c4'), (.5, GOLD), (1, '#b06c14')])}</defs>" + path(letters, "url(#t)", 'stroke="#fff3c4" stroke-width="1.4"'))
    band = gradient("b", [(0, ("#1a0a06", 0)), (.2, ("#1a0a06", .9)), (.8, ("#1a0a06", .9)), (1, ("#1a0a06", 0))], 0, 0, 1, 0)
    save("redblack/band", 512, 32, f"<defs>{band}</defs>" + rect(0, 0, 512, 32, 0, "url(#b)"), scale=1)
    gold = gradient("b", [(0, (GOLD, 0)), (.5, GOLD_LIGHT), (1, (GOLD, 0))], 0, 0, 1, 0)
    save("redblack/band_edge", 512, 6, f"<defs>{gold}</defs>" + rect(0, 1, 512, 4, 0, "url(#b)"), scale=1)


if __name__ == "__main__":
    chips()
    table()
    areas()
    medals()
    rates()
    versus()
