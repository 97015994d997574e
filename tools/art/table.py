#!/usr/bin/env python3
"""Draws tables, seats and the lobby's room into assets/ui_atlas/table."""
import math

from common import soft
from kit import *

NOISE = ('<filter id="{0}" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB">'
         '<feTurbulence type="fractalNoise" baseFrequency="{1}" numOctaves="{2}" seed="{3}"{4}/><feColorMatrix values="{5}"/></filter>')


def fibres(ident="n", strength=.2):
    """Grain hides the steps of the soft vignette and makes felt of a flat green."""
    return NOISE.format(ident, ".75", 2, 7, ' stitchTiles="stitch"', f"0 0 0 0 0 0 0 0 0 .05 0 0 0 0 .03 {strength * 2.6} 0 0 0 {-strength * .95}")


def wood_grain(ident="n", stretch=".003 .11", seed=11, strength=.5):
    return NOISE.format(ident, stretch, 4, seed, "", f"0 0 0 0 .09 0 0 0 0 .035 0 0 0 0 .01 {strength * 2.6} 0 0 0 {-strength * .95}")


def felts():
    for name, light, mid, dark in (("felt", "#238160", "#14563f", "#082a1e"), ("felt_blue", "#2b6c94", "#17425f", "#081e2f"),
                                   ("felt_red", "#9a3340", "#631c29", "#2c0a12")):
        defs = radial("f", [(0, light), (.5, mid), (1, dark)], .5, .46, .68) + fibres()
        save(f"table/{name}", 1024, 512, f"<defs>{defs}</defs>" + rect(0, 0, 1024, 512, 0, "url(#f)") + rect(0, 0, 1024, 512, 0, "#000", 'filter="url(#n)"'), scale=1)
    save("table/felt_tile", 128, 128, f"<defs>{fibres(strength=.2)}</defs>" + rect(0, 0, 128, 128, 0, FELT) + rect(0, 0, 128, 128, 0, "#000", 'filter="url(#n)"'))


def woods():
    save("table/wood", 512, 256, f"<defs>{gradient('w', [(0, '#7c4a2c'), (1, '#5f3620')])}{wood_grain()}</defs>" + rect(0, 0, 512, 256, 0, "url(#w)")
         + rect(0, 0, 512, 256, 0, "#000", 'filter="url(#n)"') + "".join(rect(0, y, 512, 1.6, 0, "#1c0d06", 'opacity=".6"') + rect(0, y + 1.6, 512, 1, 0, "#c88f5c", 'opacity=".28"') for y in (0, 64, 128, 192)))
    save("table/bar", 64, 64, f"<defs>{gradient('w', [(0, '#5d3721'), (1, '#2f190f')])}</defs>" + rect(0, 0, 64, 58, 0, "url(#w)") + rect(0, 55, 64, 2.4, 0, GOLD_DARK)
         + f"<defs>{gradient('s', [(0, ('#000', .4)), (1, ('#000', 0))])}</defs>" + rect(0, 57.4, 64, 6.6, 0, "url(#s)"), (4, 8, 4, 12))
    save("table/edge", 64, 48, f"<defs>{gradient('w', [(0, '#a06a40'), (.18, '#7a4a2c'), (1, '#2f190f')])}{gradient('s', [(0, ('#000', 0)), (1, ('#000', .45))])}</defs>"
         + rect(0, 0, 64, 12, 0, "url(#s)") + rect(0, 12, 64, 36, 0, "url(#w)") + rect(0, 12, 64, 2, 0, GOLD), (4, 18, 4, 4))


def tops():
    """A padded wooden rim around felt: stretches to any table."""
    def top(name, light, mid, low):
        wood = gradient("w", [(0, "#9a633d"), (.35, "#6d4128"), (1, "#341b10")])
        felt = gradient("f", [(0, mid), (.5, light), (1, mid)])
        shade = "".join(rect(46 + i * 2, 42 + i * 2, 308 - 4 * i, 236 - 4 * i, 112 - 2 * i, "none", f'stroke="{low}" stroke-width="2.2" opacity="{num(.5 * (1 - i / 14) ** 1.6)}"') for i in range(14))
        save(f"table/{name}", 400, 330, f"<defs>{wood}{felt}</defs>" + soft(16, 22, 368, 288, 140, 14, .55, "#03120c") + rect(12, 8, 376, 304, 146, "#22110a")
             + rect(12, 6, 376, 300, 146, "url(#w)") + rect(15, 9, 370, 294, 143, "none", 'stroke="#d29a66" stroke-width="2" opacity=".55"')
             + rect(36, 31, 328, 252, 122, "none", 'stroke="#1d0e07" stroke-width="5" opacity=".5"') + rect(40, 35, 320, 246, 118, GOLD_DARK) + rect(42.5, 37.5, 315, 241, 115.5, "#23110a")
             + rect(45, 41, 310, 238, 113, "url(#f)") + shade
             + rect(84, 78, 232, 164, 76, "none", 'stroke="#f3dfa4" stroke-width="1.6" opacity=".28"'), (180, 160, 180, 160))
    top("top", "#1f7758", "#155a43", "#04150e")
    top("top_blue", "#28668c", "#184a69", "#04121c")
    top("top_red", "#87303c", "#64202c", "#1c060b")


def seats():
    defs = gradient("w", [(0, "#6b4029"), (1, "#2d170e")])
    save("table/seat", 168, 60, f"<defs>{defs}</defs>" + soft(6, 8, 156, 44, 20, 5, .4) + rect(5, 5, 158, 48, 22, "url(#w)", f'stroke="{GOLD_DARK}" stroke-width="1.5"')
         + rect(8, 8, 152, 42, 19, "none", 'stroke="#e2b27e" stroke-width="1" opacity=".3"'), (30, 28, 30, 30))
    save("table/seat_on", 168, 60, f"<defs>{defs}</defs>" + soft(7, 7, 154, 44, 20, 7, .8, "#ffcf4d") + rect(5, 5, 158, 48, 22, "url(#w)", f'stroke="{GOLD}" stroke-width="2.6"'), (30, 28, 30, 30))
    metal = gradient("g", [(0, GOLD_LIGHT), (.5, "#dc9b2c"), (1, "#8a5a17")], 0, 0, .6, 1)
    wood = gradient("g", [(0, "#a9764b"), (.5, "#6d4128"), (1, "#3a2013")], 0, 0, .6, 1)
    for name, fill in (("head_frame", wood), ("head_frame_gold", metal)):
        save(f"table/{name}", 128, 128, f"<defs>{fill}</defs>" + f'<circle cx="64" cy="66" r="56" fill="none" stroke="#0a0503" stroke-width="9" opacity=".3"/>'
             + circle(64, 64, 55.5, "none", 'stroke="url(#g)" stroke-width="8"') + circle(64, 64, 59.4, "none", 'stroke="#1d0e07" stroke-width="1.2"')
             + circle(64, 64, 51.4, "none", 'stroke="#1d0e07" stroke-width="1.2" opacity=".8"'))
    save("table/head_mask", 128, 128, circle(64, 64, 52, "#fff"))
    save("table/timer_ring", 136, 136, circle(68, 68, 60, "none", 'stroke="#fff" stroke-width="12"'))
    save("table/timer_track", 136, 136, circle(68, 68, 60, "none", 'stroke="#0b1410" stroke-width="15" opacity=".72"'))
    save("table/pot", 150, 44, rect(2, 2, 146, 40, 20, "#04150e", 'fill-opacity=".55" stroke="#f3dfa4" stroke-opacity=".35" stroke-width="1.4"'), (22, 21, 22, 21))
    save("table/meld", 64, 64, rect(2, 2, 60, 60, 14, "#04150e", 'fill-opacity=".3" stroke="#bfe5c4" stroke-opacity=".5" stroke-width="1.6"'), (18, 18, 18, 18))
    save("table/meld_good", 64, 64, rect(2, 2, 60, 60, 14, "#2fae66", 'fill-opacity=".28" stroke="#8df0a8" stroke-width="2.2"'), (18, 18, 18, 18))
    save("table/meld_bad", 64, 64, rect(2, 2, 60, 60, 14, "#c43a32", 'fill-opacity=".28" stroke="#ffa08c" stroke-width="2.2"'), (18, 18, 18, 18))
    emblem = "".join(suit(s, 120 + 44 * dx, 120 + 44 * dy, 70, "#fff") for s, dx, dy in (("Spades", 0, -1), ("Hearts", 1, 0), ("Clubs", 0, 1), ("Diamonds", -1, 0)))
    save("table/emblem", 240, 240, f'<g opacity=".1">{emblem}</g>' + circle(120, 120, 108, "none", 'stroke="#fff" stroke-width="2" opacity=".12"') + circle(120, 120, 100, "none", 'stroke="#fff" stroke-width="1" opacity=".12"'))


def chair():
    """The back of a buttoned armchair, as seen from across the table."""
    defs = gradient("w", [(0, "#9a633d"), (.5, "#5f3822"), (1, "#2a140b")]) + gradient("l", [(0, "#a8384a"), (.45, "#7a2233"), (1, "#3c0d18")]) \
        + radial("h", [(0, ("#ffb3a0", .35)), (1, ("#ffb3a0", 0))], .4, .2, .6)
    back = "M{0} 300V{1}Q{0} {2} {3} {2}H{4}Q{5} {2} {5} {1}V300Z"
    body = path(back.format(6, 92, 8, 84, 156, 234), "#160a05", 'opacity=".45"') + path(back.format(10, 92, 10, 84, 156, 230), "url(#w)")
    body += path(back.format(22, 94, 24, 88, 152, 218), "#2a0a12") + path(back.format(25, 95, 27, 89, 151, 215), "url(#l)") + path(back.format(25, 95, 27, 89, 151, 215), "url(#h)")
    folds = buttons = ""
    for row in range(5):
        for x in range(60 if row % 2 else 40, 210, 40):
            y = 74 + row * 44
            buttons += circle(x, y, 4.2, "#4e1220") + circle(x - 1, y - 1.4, 1.7, "#d98a8a", 'opacity=".6"')
            folds += f"M{x} {y}L{x - 20} {y + 44}M{x} {y}L{x + 20} {y + 44}"
    body += f'<clipPath id="c">{path(back.format(27, 96, 29, 90, 150, 213), "#000")}</clipPath><g clip-path="url(#c)">' + line(folds, "#2c0710", 2.2, 'opacity=".55"') + buttons + "</g>"
    # Its foot is lost in the dark under the table.
    defs += gradient("d", [(.6, "#fff"), (.97, "#000")]) + f'<mask id="m">{rect(0, 0, 240, 300, 0, "url(#d)")}</mask>'
    save("table/chair", 240, 300, f'<defs>{defs}</defs><g mask="url(#m)">{body}</g>')


def shade(x):
    """A lamp on its cord; x is its middle."""
    return (line(f"M{x} 0V58", "#1b0f08", 2.4) + path(f"M{x - 7} 56H{x + 7}L{x + 10} 64H{x - 10}Z", GOLD_DARK)
            + path(f"M{x - 12} 64H{x + 12}Q{x + 42} 72 {x + 46} 98H{x - 46}Q{x - 42} 72 {x - 12} 64Z", "#2b8a63", f'stroke="{GOLD}" stroke-width="1.6"')
            + path(f"M{x - 10} 66Q{x - 34} 76 {x - 38} 94H{x - 20}Q{x - 18} 76 {x - 6} 66Z", "#fff", 'opacity=".16"')
            + f'<ellipse cx="{x}" cy="98.6" rx="46" ry="5" fill="#fff2c4"/>')


def lamp():
    """The lobby's lamp, larger, and its light."""
    save("table/lamp", 300, 330, f'<g transform="scale(3)">{shade(50)}</g>')
    light = radial("l", [(0, ("#ffe9b0", .85)), (.25, ("#ffdc90", .34)), (.6, ("#ffd27a", .09)), (1, ("#ffd27a", 0))])
    save("table/lamp_light", 256, 256, f"<defs>{light}</defs>" + circle(128, 128, 128, "url(#l)"))


def room(name, lamps, front="", glows=()):
    """An evening room: panelled wall, lamps (or only the glow of some above the picture), a shelf of light on the floor. `front` stands before it."""
    defs = (gradient("w", [(0, "#0d3527"), (.75, "#17513c"), (1, "#0d3023")]) + gradient("d", [(0, "#6a3f26"), (1, "#2a140b")]) + fibres(strength=.15)
            + radial("l", [(0, ("#ffe3a0", .5)), (.35, ("#ffca6a", .17)), (1, ("#ffb84d", 0))])
            + radial("v", [(0, ("#000", 0)), (.6, ("#000", .05)), (1, ("#03100a", .72))], .5, .45, .75))
    body = rect(0, 0, 1024, 512, 0, "url(#w)")
    damask = ""
    for row in range(9):
        for col in range(22):
            x, y = col * 48 + (24 if row % 2 else 0), 14 + row * 42
            damask += f"M{x} {y - 15}Q{x + 4} {y - 4} {x + 12} {y}Q{x + 4} {y + 4} {x} {y + 15}Q{x - 4} {y + 4} {x - 12} {y}Q{x - 4} {y - 4} {x} {y - 15}Z"
    body += path(damask, "#5fae86", 'opacity=".09"')
    body += rect(0, 372, 1024, 140, 0, "url(#d)") + rect(0, 366, 1024, 9, 0, "#93603d") + rect(0, 366, 1024, 1.6, 0, GOLD, 'opacity=".7"') + rect(0, 375, 1024, 4, 0, "#120804", 'opacity=".5"')
    for i in range(8):
        x = 10 + i * 128
        body += rect(x, 392, 108, 104, 5, "#1d0d06", 'opacity=".45"') + rect(x + 3, 395, 102, 98, 4, "#5c3520") + rect(x + 11, 403, 86, 82, 3, "#4a2918", 'stroke="#8a5a38" stroke-opacity=".5" stroke-width="1.2"')
    body += rect(0, 0, 1024, 512, 0, "#000", 'filter="url(#n)"')
    for x in glows:
        body += f'<ellipse cx="{x}" cy="60" rx="260" ry="330" fill="url(#l)"/>'
    for x in lamps:
        body += f'<ellipse cx="{x}" cy="140" rx="210" ry="230" fill="url(#l)"/>'
        body += shade(x)
    body += front + rect(0, 0, 1024, 512, 0, "url(#v)")
    save(name, 1024, 512, f"<defs>{defs}</defs>{body}")


def main():
    felts()
    woods()
    tops()
    seats()
    chair()
    lamp()
    room("table/lobby", (190, 512, 834))
    room("lobby/room", (), glows=(150, 512, 874))


if __name__ == "__main__":
    main()
