#!/usr/bin/env python3
"""Draws the pictures of the rewards: glitter, tasks, activities, the wheels."""
import math
import os
import re

from common import COIN_DEFS, coin_face, gem, star_path
from kit import *


def glitter():
    """Stars scattered round a prize."""
    places = [(40, 70, 13), (92, 24, 8), (150, 52, 6), (322, 40, 9), (384, 20, 13), (430, 92, 8), (20, 170, 8), (64, 236, 11), (438, 196, 12), (392, 262, 8), (118, 276, 6),
              (340, 284, 6)]
    save("activity/glitter", 460, 300, f"<defs>{radial('s', [(0, '#ffffff'), (1, '#ffdf80')])}</defs>" + "".join(path(star_path(x, y, r, r * .28, 4), "url(#s)") for x, y, r in places))


def frame():
    """Round what is chosen."""
    save("sevensign/frame", 76, 76, f"<defs>{gradient('g', [(0, GOLD_LIGHT), (1, '#e0962a')])}</defs>" + rect(4, 4, 68, 68, 18, "none", 'stroke="#7a4a12" stroke-opacity=".45" stroke-width="7"')
         + rect(4, 4, 68, 68, 18, "none", 'stroke="url(#g)" stroke-width="5"'), (26, 26, 26, 26))


def ray(r, degrees):
    """A point so far from the middle, clockwise from the top."""
    a = math.radians(degrees)
    return f"{num(r * math.sin(a))} {num(-r * math.cos(a))}"


def sector(inner, outer, middle, width, fill, extra=""):
    a, b = middle - width / 2, middle + width / 2
    return path(f"M{ray(inner, a)}L{ray(outer, a)}A{outer} {outer} 0 0 1 {ray(outer, b)}L{ray(inner, b)}A{inner} {inner} 0 0 0 {ray(inner, a)}Z", fill, extra)


def disk(name, size, inner, outer, colors, count):
    """The first sector stands at the top."""
    width = 360 / count
    fills = "".join(f'<radialGradient id="w{i}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="{outer}"><stop offset="{inner / outer:.2f}" stop-color="{dark}"/>'
                    f'<stop offset="1" stop-color="{light}"/></radialGradient>' for i, (light, dark) in enumerate(colors))
    body = "".join(sector(inner, outer, i * width, width, f"url(#w{i % len(colors)})", f'stroke="{GOLD}" stroke-width="2.4"') for i in range(count))
    body += "".join(f'<circle cx="{p.split()[0]}" cy="{p.split()[1]}" r="4.2" fill="{GOLD_LIGHT}" stroke="{GOLD_DARK}" stroke-width="1"/>' for p in (ray(outer - 2, (i + .5) * width) for i in range(count)))
    save(name, size, size, f'<defs>{fills}</defs><g transform="translate({size / 2} {size / 2})">{body}</g>')


def wheel():
    """Rim, two rings, hub, pointer, lamps, and the light on what was won."""
    gold = gradient("g", [(0, "#fff0b0"), (.45, "#f0b93a"), (1, "#a8701c")])
    wood = radial("w", [(.86, "#3a1f13"), (.93, "#7a4a2c"), (1, "#3a1f13")])
    save("activity/wheel_rim", 560, 560, f"<defs>{gold}{wood}</defs>" + circle(280, 286, 272, "#000", 'opacity=".35"') + circle(280, 280, 272, "url(#w)", 'stroke="url(#g)" stroke-width="5"')
         + circle(280, 280, 236, "#24130c", 'stroke="url(#g)" stroke-width="5"'))
    disk("activity/wheel_outer", 470, 126, 231, [("#b3262f", "#6d1219"), ("#f3e6ca", "#d2b98a"), ("#1f7355", "#0a3527"), ("#f3e6ca", "#d2b98a")], 12)
    disk("activity/wheel_inner", 262, 40, 127, [("#6d3f96", "#3d1a56"), ("#e09a2c", "#a8601c")], 8)
    save("activity/wheel_hub", 104, 104, f"<defs>{gold}{radial('h', [(0, '#7a4a2c'), (1, '#2b170d')])}</defs>" + circle(52, 55, 47, "#000", 'opacity=".35"')
         + circle(52, 52, 46, "url(#h)", 'stroke="url(#g)" stroke-width="6"') + path(star_path(52, 52, 27, 12), "url(#g)", 'stroke="#7a4a12" stroke-width="1.6" stroke-linejoin="round"'))
    save("activity/wheel_pointer", 64, 84, f"<defs>{gold}</defs>" + path("M32 82L8 30A26 26 0 1 1 56 30Z", "#000", 'opacity=".35" transform="translate(0 2)"')
         + path("M32 78L9 30A25 25 0 1 1 55 30Z", "url(#g)", 'stroke="#7a4a12" stroke-width="2.4" stroke-linejoin="round"') + circle(32, 25, 11, "#b3262f", 'stroke="#fff0b0" stroke-width="2.4"'))
    save("activity/lamp", 28, 28, f"<defs>{radial('l', [(0, '#a8804a'), (1, '#5a3a1c')])}</defs>" + circle(14, 14, 8, "url(#l)", 'stroke="#2b170d" stroke-width="1.4"'))
    save("activity/lamp_on", 44, 44, f"<defs>{radial('a', [(0, ('#fff4c8', .95)), (.5, ('#ffd35a', .5)), (1, ('#ffb02a', 0))])}{radial('l', [(0, '#ffffff'), (.6, '#fff0b0'), (1, '#ffc94a')])}</defs>"
         + circle(22, 22, 22, "url(#a)") + circle(22, 22, 8, "url(#l)"))
    won = "".join(sector(inner, outer, 0, width, "none", f'stroke="{color}" stroke-width="{line}" stroke-linejoin="round"')
                  for color, line in (("#f0a52a", 11), ("#fff6d0", 5)) for inner, outer, width in ((127, 230, 30), (46, 127, 45)))
    save("activity/wheel_won", 150, 240, f'<g transform="translate(75 238)">{won}</g>')


def stage():
    """Half a curtain; the right one is turned round."""
    folds = gradient("c", [(0, "#5c0e16"), (.12, "#a81f26"), (.24, "#6d1219"), (.4, "#b3262f"), (.55, "#6d1219"), (.72, "#a81f26"), (.86, "#5c0e16"), (1, "#8a161d")], 0, 0, 1, 0)
    edge = "M294 -6Q286 150 262 330Q246 470 256 580Q262 660 254 726"
    hem = edge + "H0V-6Z"
    save("activity/curtain", 300, 720, f"<defs>{folds}{gradient('d', [(0, ('#000', .5)), (.2, ('#000', 0)), (1, ('#000', .45))])}</defs>" + path(hem, "url(#c)") + path(hem, "url(#d)")
         + line(edge, GOLD, 6), scale=.6)
    wood = gradient("w", [(0, "#8a5735"), (1, "#3a1f13")])
    save("activity/pedestal", 460, 120, f"<defs>{wood}</defs>" + path("M70 4H390L452 104Q452 116 440 116H20Q8 116 8 104Z", "url(#w)", f'stroke="{GOLD}" stroke-width="3"') + path("M84 16H376L424 92H36Z", "#24130c", 'opacity=".45"'))


def tasks():
    """What the wheel asks for."""
    card = lambda x, turn, sign: f'<g transform="translate({x} 34) rotate({turn})">' + rect(-14, -20, 28, 40, 4, "#fdf7e8", 'stroke="#8a6a48" stroke-width="1.2"') + suit(sign, 0, 0, 18) + "</g>"
    save("activity/task_play", 64, 64, card(20, -14, "Hearts") + card(42, 12, "Spades"))
    cup = path("M18 10H46V24Q46 40 32 40Q18 40 18 24ZM28 38H36V48H28ZM20 48H44V55H20Z", "url(#g)", 'stroke="#7a4a12" stroke-width="1.8" stroke-linejoin="round"') + line("M18 14H9Q8 28 19 30M46 14H55Q56 28 45 30", "#c07a1c", 3.6)
    save("activity/task_win", 64, 64, f"<defs>{gradient('g', [(0, '#fff0b0'), (1, '#d98f1e')])}</defs>" + cup)
    save("activity/task_gold", 64, 64, f"<defs>{COIN_DEFS}</defs>" + coin_face(24, 38, 18) + coin_face(40, 26, 18))


def activities():
    """A round sign for each line of the list."""
    pictures = ("icon_clock", "icon_plus", "icon_eye", "icon_help", "icon_trophy", "icon_gift", "icon_share", "icon_user", "icon_smile", "icon_friends")
    colors = ("#b3262f", "#8a5a18", "#2c6599", "#6d3f96", "#1f7355", "#b3262f", "#1f7355", "#2d5ba8", "#c07a1c", "#2d5ba8")
    for i, (picture, color) in enumerate(zip(pictures, colors)):
        with open(os.path.join(ROOT, "common", picture + ".svg"), encoding="utf-8") as icon:
            inside = re.sub(r"^<svg[^>]*>|</svg>\s*$", "", icon.read())
        save(f"lobby/active_{i + 1}", 76, 76, circle(38, 40, 35, "#140a05", 'opacity=".3"') + circle(38, 37, 34.5, color, f'stroke="{GOLD}" stroke-width="3"')
             + circle(38, 37, 29, "none", 'stroke="#fff" stroke-width="1.2" opacity=".35"') + f'<g transform="translate(16 15) scale(.92)">{inside}</g>')


def main():
    for draw in (glitter, frame, wheel, stage, tasks, activities):
        draw()


if __name__ == "__main__":
    main()
