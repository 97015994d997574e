#!/usr/bin/env python3
"""Draws what every view shares into assets/ui_atlas/common: panels, buttons, icons, money, the name sign."""
import math

from kit import *

LINE = 'stroke-linecap="round" stroke-linejoin="round"'


def soft(x, y, w, h, r, spread, strength, color="#140a05"):
    """A soft shadow from stacked rings: the same in every renderer, and cheap."""
    return "".join(rect(x - i, y - i, w + 2 * i, h + 2 * i, r + i, color, f'opacity="{num(strength / spread)}"')
                   for i in range(spread, 0, -1))


# --- panels -------------------------------------------------------------------------------------

def panels():
    defs = gradient("w", [(0, "#6b3f26"), (1, "#3a1f13")]) + gradient("c", [(0, "#fffaee"), (1, "#f3e6ca")])
    save("common/panel", 120, 120, f"<defs>{defs}</defs>" + soft(10, 12, 100, 98, 22, 9, .5)
         + rect(9, 7, 102, 102, 24, "url(#w)") + rect(11, 9, 98, 98, 22, "none", 'stroke="#a06a42" stroke-width="1.4"')
         + rect(16, 14, 88, 88, 17, "url(#c)", f'stroke="{GOLD}" stroke-width="2"'), (40, 40, 40, 42))
    save("common/panel_inner", 48, 48, rect(1, 1, 46, 46, 12, "#e3d2ac") + rect(1, 2.4, 46, 44.6, 12, "#fffaf0")
         + rect(1.5, 1.5, 45, 45, 11.5, "none", f'stroke="{CREAM_LINE}" stroke-width="1"'), (16, 16, 16, 16))
    save("common/panel_dark", 48, 48, rect(1, 1, 46, 46, 14, "#120b07", 'fill-opacity=".62" stroke="#c99a5a" stroke-opacity=".4" stroke-width="1.2"'),
         (18, 18, 18, 18))
    save("common/title_bar", 160, 72, f"<defs>{gradient('w', [(0, '#8a5533'), (.5, '#5f3822'), (1, '#3b2014')])}</defs>" + soft(8, 10, 144, 52, 26, 6, .45)
         + rect(6, 5, 148, 56, 28, "url(#w)", f'stroke="{GOLD_DARK}" stroke-width="1.6"') + rect(10, 9, 140, 48, 24, "none", f'stroke="{GOLD}" stroke-width="1.6" opacity=".85"')
         + line("M30 13H130", "#d9a06a", 1.4, 'opacity=".55"'), (38, 34, 38, 36))
    for name, fill, edge in (("row", "#fffaf0", "#dcc79c"), ("row_mark", "#ffeebb", "#e0a53a"), ("row_dark", "#3d2417", "#7d5234")):
        save(f"common/{name}", 48, 48, rect(1, 2, 46, 45.4, 11, "#5c3a1e", 'opacity=".22"') + rect(1, 1, 46, 44.4, 11, fill, f'stroke="{edge}" stroke-width="1.3"'),
             (15, 15, 15, 17))
    save("common/toast", 64, 56, soft(8, 9, 48, 38, 19, 6, .4) + rect(6, 5, 52, 42, 21, "#23140c", f'fill-opacity=".94" stroke="{GOLD}" stroke-width="1.5"'),
         (29, 25, 29, 28))
    save("common/tooltip", 48, 48, soft(6, 7, 36, 34, 9, 4, .35) + rect(4, 4, 40, 38, 10, "#fffaf0", f'stroke="{GOLD_DARK}" stroke-width="1.3"'), (16, 16, 16, 19))
    save("common/tooltip_tip", 24, 14, path("M1 0H23L12 12.5Z", "#fffaf0") + line("M1.5 0L12 12L22.5 0", GOLD_DARK, 1.3), None)
    save("common/input", 48, 48, rect(1, 1, 46, 46, 12, "#fffdf7", 'stroke="#b89a66" stroke-width="1.6"') + path("M3 13Q3 3 13 3H35Q45 3 45 13Q42 6 34 6H14Q6 6 3 13Z", "#8f6a3a", 'opacity=".28"'),
         (16, 16, 16, 16))
    for side in ("left", "right"):
        shape = "M22 2H52Q62 2 62 12V36Q62 46 52 46H22Q12 46 12 36V30L2 25L12 18V12Q12 2 22 2Z"
        shade = 'opacity=".25" transform="translate(0 2)"'
        flip = ' transform="matrix(-1 0 0 1 64 0)"' if side == "right" else ""
        save(f"common/bubble_{side}", 64, 50, f"<g{flip}>{path(shape, '#2a1a10', shade)}"
             + path(shape, "#fffaf0", 'stroke="#cdb68a" stroke-width="1.4"') + "</g>", (24, 31, 14, 16) if side == "left" else (14, 31, 24, 16))
    save("common/tab", 56, 52, path("M2 52V16Q2 3 15 3H41Q54 3 54 16V52Z", "#55321f", 'stroke="#8a5a38" stroke-width="1.4"'), (18, 18, 18, 8))
    save("common/tab_on", 56, 52, path("M2 52V16Q2 3 15 3H41Q54 3 54 16V52Z", "#fffaee", f'stroke="{GOLD}" stroke-width="2"') + rect(3, 48, 50, 4, 0, "#fffaee"), (18, 18, 18, 8))
    save("common/divider", 64, 4, f"<defs>{gradient('d', [(0, (GOLD_DARK, 0)), (.5, GOLD_DARK), (1, (GOLD_DARK, 0))], 0, 0, 1, 0)}</defs>" + rect(0, 1, 64, 2, 0, "url(#d)"))
    for name, top, low, dark in (("ribbon_red", "#e4493c", "#a81f26", "#6d1018"), ("ribbon_grey", "#a9a39a", "#6f6a63", "#45413c"),
                                 ("ribbon_gold", "#ffd768", "#d8922a", "#8a5512")):
        save(f"common/{name}", 220, 56, f"<defs>{gradient('r', [(0, top), (1, low)])}</defs>"
             + path("M2 14H40V54H2L14 34ZM218 14H180V54H218L206 34Z", low) + path("M26 46H40V54ZM194 46H180V54Z", dark)
             + path("M26 3H194V46H26Z", "url(#r)") + line("M30 6H190M30 43H190", "#fff3cf", 1.3, 'opacity=".45"'), (46, 0, 46, 0))


# --- buttons ------------------------------------------------------------------------------------

BUTTONS = {
    "gold": ("#ffe08a", "#f3b637", "#d98f1e", "#8f5a12", "#fff6d2"),
    "green": ("#6ccf8a", "#36a565", "#238050", "#12502f", "#c9f5cf"),
    "wood": ("#93603d", "#6f452b", "#55321f", "#2c180e", "#d9a878"),
    "red": ("#f08a72", "#d04a3c", "#aa2e2a", "#631414", "#ffd2c2"),
    "blue": ("#7dbbe6", "#3f86c2", "#2c6599", "#143a5e", "#d6eeff"),
}
# Not now: flat, and the ground shows through.
RESTING = 'fill-opacity=".52" stroke="#c99a5a" stroke-opacity=".4" stroke-width="1.4"'


def button(target, look):
    if look == "grey":
        return save(target, 80, 68, rect(6, 5, 68, 51, 18, "#120b07", RESTING), (26, 26, 26, 30))
    top, mid, low, lip, shine = BUTTONS[look]
    save(target, 80, 68, f"<defs>{gradient('b', [(0, top), (.55, mid), (1, low)])}</defs>" + soft(7, 9, 66, 52, 17, 4, .36)
         + rect(5, 6, 70, 57, 19, lip) + rect(5, 4, 70, 53, 19, "url(#b)") + rect(6.6, 5.6, 66.8, 49.8, 17.4, "none", f'stroke="{shine}" stroke-width="1.4" opacity=".55"')
         + path("M11 20Q11 9 24 9H56Q69 9 69 20Q62 16 40 16Q18 16 11 20Z", "#fff", 'opacity=".2"' if look != "wood" else 'opacity=".09"'), (26, 26, 26, 30))


def buttons():
    button("common/button_grey", "grey")
    save("common/round_grey", 64, 66, circle(32, 30.5, 27.3, "#120b07", RESTING))
    for name, (top, mid, low, lip, shine) in BUTTONS.items():
        button(f"common/button_{name}", name)
        defs = f"<defs>{gradient('b', [(0, top), (.55, mid), (1, low)])}</defs>"
        save(f"common/round_{name}", 64, 66, defs + circle(32, 35, 29.5, "#140a05", 'opacity=".28"') + circle(32, 33.5, 28, lip) + circle(32, 30.5, 28, "url(#b)")
             + circle(32, 30.5, 26.4, "none", f'stroke="{shine}" stroke-width="1.5" opacity=".6"'))


# --- controls -----------------------------------------------------------------------------------

def controls():
    for name, fill, edge in (("switch_off", "#8b7a66", "#5d4d3c"), ("switch_on", GREEN, GREEN_DARK)):
        save(f"common/{name}", 76, 40, rect(2, 2, 72, 36, 18, fill, f'stroke="{edge}" stroke-width="2"') + path("M5 18Q6 6 20 5H56Q70 6 71 18Q68 9 56 9H20Q8 9 5 18Z", "#000", 'opacity=".2"'))
    knob = f"<defs>{radial('k', [(0, '#ffffff'), (.7, '#fbf0d8'), (1, '#dcc79c')], .42, .35, .7)}</defs>"
    save("common/switch_knob", 40, 42, knob + circle(20, 22.5, 17.5, "#1c0f08", 'opacity=".3"') + circle(20, 20, 17, "url(#k)", 'stroke="#a88a58" stroke-width="1"'))
    save("common/slider_handle", 44, 46, knob + circle(22, 25, 19.5, "#1c0f08", 'opacity=".3"') + circle(22, 22, 19, GOLD, f'stroke="{GOLD_DARK}" stroke-width="1.2"') + circle(22, 22, 13.5, "url(#k)"))
    save("common/slider_track", 32, 16, rect(1, 1, 30, 14, 7, "#59402c", 'stroke="#36210f" stroke-width="1.4"'), (8, 7, 8, 7))
    save("common/slider_fill", 32, 16, f"<defs>{gradient('g', [(0, GOLD_LIGHT), (1, '#e2a02c')])}</defs>" + rect(1, 1, 30, 14, 7, "url(#g)", f'stroke="{GOLD_DARK}" stroke-width="1.2"'), (8, 7, 8, 7))
    save("common/progress_track", 40, 24, rect(1, 1, 38, 22, 11, "#2a180e", f'stroke="{GOLD_DARK}" stroke-width="1.6"'), (12, 11, 12, 11))
    save("common/progress_fill", 40, 24, f"<defs>{gradient('g', [(0, '#9ae8a6'), (.5, '#43b06e'), (1, '#2a8452')])}</defs>" + rect(3, 3, 34, 18, 9, "url(#g)") + line("M10 7.5H30", "#fff", 2, 'opacity=".5"'), (12, 11, 12, 11))
    save("common/scroll_track", 12, 32, rect(2, 1, 8, 30, 4, "#5b3a22", 'opacity=".28"'), (5, 6, 5, 6))
    save("common/scroll_thumb", 12, 32, rect(1.5, 1, 9, 30, 4.5, "#b98b4e"), (5, 6, 5, 6))
    save("common/check_box", 40, 40, rect(3, 3, 34, 34, 9, "#fffdf7", 'stroke="#a88552" stroke-width="2.4"'))
    save("common/check_mark", 40, 40, line("M10 21L17.5 28.5L31 12", "#1f8a4f", 6))
    save("common/radio", 40, 40, circle(20, 20, 16.5, "#fffdf7", 'stroke="#a88552" stroke-width="2.4"'))
    save("common/radio_mark", 40, 40, circle(20, 20, 9.5, "#2f9a5f"))
    arcs = ""
    for i in range(12):
        a = math.tau * i / 12
        arcs += line(f"M{num(32 + 16 * math.sin(a))} {num(32 - 16 * math.cos(a))}L{num(32 + 26 * math.sin(a))} {num(32 - 26 * math.cos(a))}",
                     GOLD_LIGHT, 5, f'opacity="{num(.12 + .88 * i / 11)}"')
    save("common/spinner", 64, 64, arcs)
    save("common/badge", 28, 28, circle(14, 14, 13, "#fff6e0") + circle(14, 14, 11, "#d9322f"), (13, 13, 13, 13))


# --- icons: cream on nothing, so that they can be tinted ----------------------------------------

ICON = "#fff6e2"


def icon(name, strokes="", fills="", width=4.6, size=48, extra=""):
    body = (f'<path d="{strokes}" fill="none" stroke="{ICON}" stroke-width="{width}" {LINE}/>' if strokes else "") \
        + (f'<path d="{fills}" fill="{ICON}" fill-rule="evenodd"/>' if fills else "") + extra
    save(f"common/icon_{name}", size, size, body)


def ring(x, y, r):
    return f"M{num(x - r)} {num(y)}a{num(r)} {num(r)} 0 1 0 {num(2 * r)} 0a{num(r)} {num(r)} 0 1 0 {num(-2 * r)} 0Z"


def star_path(x, y, outer, inner, points=5, turn=-math.pi / 2):
    spots = []
    for i in range(points * 2):
        r, a = (outer, inner)[i % 2], turn + math.pi * i / points
        spots.append(f"{num(x + r * math.cos(a))} {num(y + r * math.sin(a))}")
    return "M" + "L".join(spots) + "Z"


def wifi(quality):
    """0 is the best link, 3 a lost one."""
    color = ("#6fdc86", "#ffd24d", "#ff8a5c", "#b9b0a2")[quality]
    arcs = ("M17 30Q24 23.4 31 30", "M11.6 23.6Q24 12.4 36.4 23.6", "M6 17Q24 1.6 42 17")
    body = "".join(line(arc, color if k < 3 - quality else "#fff6e2", 4.4, "" if k < 3 - quality else 'opacity=".28"') for k, arc in enumerate(arcs))
    return body + circle(24, 37, 4, color) + (line("M32 30L42 40M42 30L32 40", "#ff6a55", 4.4) if quality == 3 else "")


def icons():
    icon("close", "M13 13L35 35M35 13L13 35", width=6)
    icon("back", "M29 11L16 24L29 37", width=6)
    icon("arrow", "M19 11L32 24L19 37", width=6)
    icon("arrow_down", "M11 18L24 31L37 18", width=6)
    icon("plus", "M24 11V37M11 24H37", width=6)
    icon("minus", "M11 24H37", width=6)
    icon("check", "M10 25L20 35L38 14", width=6)
    icon("menu", "M10 14H38M10 24H38M10 34H38", width=5)
    teeth = ""
    for i in range(8):
        a = math.tau * i / 8
        points = [(13, -.3), (19, -.2), (19, .2), (13, .3)]
        teeth += "M" + "L".join(f"{num(24 + r * math.cos(a + d))} {num(24 + r * math.sin(a + d))}" for r, d in points) + "Z"
    icon("settings", fills=teeth, extra=f'<path d="{ring(24, 24, 10.4)}" fill="none" stroke="{ICON}" stroke-width="7.4"/>')
    icon("mail", "M8 13H40V36H8ZM9 14.5L24 27L39 14.5", width=4)
    icon("friends", fills=ring(18, 17, 7) + "M5 38C5 29 10 26 18 26S31 29 31 38Z" + ring(33, 19, 5.4) + "M34.6 38C34.6 33 33.5 29.6 31 27.4C38 26 43.5 29 43.5 36.4V38Z")
    icon("user", fills=ring(24, 16, 8) + "M8 40C8 31 14 27 24 27S40 31 40 40Z")
    icon("shop", "M6 9H11L16 30H36L41 15H13", fills=ring(18.5, 37.5, 3.6) + ring(33.5, 37.5, 3.6), width=4.2)
    icon("help", "M16.5 17.5C17 12 21 9.5 24.6 9.5C29.6 9.5 33 12.6 33 17C33 23 24.6 22.6 24.6 29.4", fills=ring(24.6, 37.6, 3.2), width=5)
    icon("info", "M24 22V36", fills=ring(24, 13, 3.4), width=5.6)
    speaker = "M7 18.5H14L24 10V38L14 29.5H7Z"
    icon("sound", "M30 18Q34 24 30 30M35 13Q42 24 35 35", speaker, 3.8)
    icon("sound_off", "M31 19L41 29M41 19L31 29", speaker, 4)
    note = ring(14, 35, 5.4) + ring(34, 31, 5.4)
    icon("music", "M17.6 35V13L37.6 9V31M17.6 18.5L37.6 14.5", note, 3.8)
    icon("music_off", "M17.6 35V13L37.6 9V31M17.6 18.5L37.6 14.5M8 8L41 41", note, 3.8)
    icon("vibrate", "M16 10H32V38H16ZM9 18V30M39 18V30M22 33H26", width=3.8)
    icon("chat", fills="M10 8H38Q43 8 43 13V29Q43 34 38 34H24L14 42V34H10Q5 34 5 29V13Q5 8 10 8Z" + ring(15, 21, 2.7) + ring(24, 21, 2.7) + ring(33, 21, 2.7))
    icon("gift", fills="M6 17H22V24H6ZM26 17H42V24H26ZM9 27H22V41H9ZM26 27H39V41H26Z", strokes="M24 15C16 15 13 12 15 9C18 5 23 9 24 15C25 9 30 5 33 9C35 12 32 15 24 15", width=3.4)
    icon("trophy", "M14 12H7C7 20 10 23 16 24M34 12H41C41 20 38 23 32 24", "M14 7H34V19C34 26 30 30 26 31V36H32V41H16V36H22V31C18 30 14 26 14 19Z", 3.4)
    icon("search", "M29 29L40 40" + ring(20.5, 20.5, 11.5), width=4.8)
    icon("edit", "M30 10L38 18L17 39L8 40L9 31ZM25.5 14.5L33.5 22.5", width=3.8)
    icon("refresh", "M37 14V22H29M36.5 21.4A14 14 0 1 0 38 28", width=4.6)
    icon("share", "M17 22L31 14M17 26L31 34", ring(13, 24, 5.6) + ring(35, 12, 5.6) + ring(35, 36, 5.6), 3.6)
    icon("trash", "M9 13H39M19 13V8H29V13M13 13L15 40H33L35 13M21 20V33M27 20V33", width=3.8)
    icon("exit", "M22 8H10V40H22M20 24H40M32 15L41 24L32 33", width=4.6)
    icon("clock", ring(24, 24, 16) + "M24 15V24L30.5 28", width=4.2)
    icon("smile", ring(24, 24, 16) + "M16.5 27Q24 36 31.5 27", ring(18.4, 20, 2.7) + ring(29.6, 20, 2.7), 4)
    icon("eye", "M5 24Q24 4 43 24Q24 44 5 24Z", ring(24, 24, 6.4), 3.8)
    icon("camera", "M6 15H15L18 10H30L33 15H42V38H6Z" + ring(24, 26, 6.8), width=3.8)
    icon("sort", "M14 10V38M7 31L14 38L21 31M27 12H42M27 23H38M27 34H34", width=4.2)
    icon("group", "M6 14H20V36H6ZM20 14H31V36H20M31 14H42V36H31", width=3.6)
    icon("history", "M11 9H37V40H11ZM17 18H31M17 25H31M17 32H26", width=3.8)
    icon("robot", "M11 17H37V37H11ZM24 17V9M5 24V30M43 24V30M19 31H29", ring(18.5, 24, 2.8) + ring(29.5, 24, 2.8) + ring(24, 8, 2.8), 3.6)
    icon("globe", ring(24, 24, 16) + "M8 24H40M24 8Q13 24 24 40Q35 24 24 8", width=3.4)
    for i in range(4):
        save(f"common/wifi_{i + 1}", 48, 48, wifi(i))
    save("common/battery", 48, 28, rect(2, 4, 38, 20, 6, "none", f'stroke="{ICON}" stroke-width="3"') + path("M42.5 10Q47 10 47 14Q47 18 42.5 18Z", ICON))
    save("common/battery_fill", 30, 12, rect(0, 0, 30, 12, 3, "#7fdc92"), (4, 4, 4, 4))
    save("common/lock", 48, 52, line("M14 24V16A10 10 0 0 1 34 16V24", "#cfd6dd", 5.4) + f"<defs>{gradient('l', [(0, GOLD_LIGHT), (1, '#d99526')])}</defs>"
         + rect(7, 22, 34, 27, 7, "url(#l)", f'stroke="{GOLD_DARK}" stroke-width="1.6"') + path("M24 30a4 4 0 0 1 2 7.4L27 43H21L22 37.4A4 4 0 0 1 24 30Z", "#5b3610"))
    gold = f"<defs>{gradient('g', [(0, '#fff0b0'), (.5, '#f6c244'), (1, '#d88d1f')])}</defs>"
    save("common/medal", 40, 40, f"<defs>{gradient('m', [(0, GOLD_LIGHT), (1, '#d88d1f')])}</defs>" + path(star_path(20, 20, 18.5, 16.2, 16, 0), "url(#m)", f'stroke="{GOLD_DARK}" stroke-width="1.4" stroke-linejoin="round"')
         + circle(20, 20, 13, GOLD, 'stroke="#fff0b0" stroke-width="1.2"'))
    save("common/star", 48, 48, gold + path(star_path(24, 25.4, 21, 10), "url(#g)", f'stroke="{GOLD_DARK}" stroke-width="2" stroke-linejoin="round"')
         + path("M24 7L28.6 17.2L24 25.4L19.4 17.2Z", "#fff", 'opacity=".45"'))
    save("common/star_off", 48, 48, path(star_path(24, 25.4, 21, 10), "#6d5644", 'stroke="#47321f" stroke-width="2" stroke-linejoin="round" opacity=".7"'))
    save("common/crown", 64, 52, gold + path("M8 42L4 14L19 24L32 5L45 24L60 14L56 42Q32 36 8 42Z", "url(#g)", f'stroke="{GOLD_DARK}" stroke-width="2" stroke-linejoin="round"')
         + path("M8.6 41L9.6 47Q32 41.6 54.4 47L55.4 41Q32 35 8.6 41Z", "#c4202e", f'stroke="{GOLD_DARK}" stroke-width="1.6"')
         + circle(32, 6, 4, "#fff6d6", f'stroke="{GOLD_DARK}" stroke-width="1.4"') + circle(4.6, 13.6, 3.2, "#fff6d6", f'stroke="{GOLD_DARK}" stroke-width="1.4"')
         + circle(59.4, 13.6, 3.2, "#fff6d6", f'stroke="{GOLD_DARK}" stroke-width="1.4"') + path("M32 21L36.5 28L32 35L27.5 28Z", "#c4202e"))


# --- money --------------------------------------------------------------------------------------

COIN_DEFS = gradient("o", [(0, "#ffe899"), (.5, "#f2b839"), (1, "#c77d17")]) + gradient("i", [(0, "#e7a52c"), (1, "#ffdc7a")])


def coin_face(x, y, r, squeeze=1.0):
    """A coin with a spade in relief; `squeeze` turns it about its upright axis."""
    body = circle(0, 0, 32, "url(#o)", f'stroke="{GOLD_DARK}" stroke-width="2"') + circle(0, 0, 25, "url(#i)", 'stroke="#b8761c" stroke-width="1.4"')
    body += suit("Spades", .8, 1.2, 31, "#fff0b4") + suit("Spades", 0, 0, 30, "#b06f16")
    body += line("M-27-9A28.6 28.6 0 0 1-9-27", "#fff", 3.4, 'opacity=".75"')
    return f'<g transform="translate({num(x)} {num(y)}) scale({num(r / 33 * squeeze)} {num(r / 33)})">{body}</g>'


def flat_coin(x, y, w=22, h=8, t=6.4):
    """A coin lying on a pile."""
    return (path(f"M{num(x - w)} {num(y)}v{num(t)}a{w} {h} 0 0 0 {2 * w} 0v{num(-t)}Z", "#c47d1a", 'stroke="#8f5a12" stroke-width="1"')
            + "".join(line(f"M{num(x + k * w * .8)} {num(y + h * math.sqrt(1 - (k * .8) ** 2) + 1)}v{num(t - 2)}", "#f7d27a", 1.2) for k in (-.9, -.45, 0, .45, .9))
            + f'<ellipse cx="{num(x)}" cy="{num(y)}" rx="{w}" ry="{h}" fill="url(#o)" stroke="#8f5a12" stroke-width="1"/>'
            + f'<ellipse cx="{num(x)}" cy="{num(y)}" rx="{num(w * .74)}" ry="{num(h * .7)}" fill="#ffd768" stroke="#c98a24" stroke-width="1"/>')


def pile(columns):
    """Columns of coins, the back ones first: (x, base, number)."""
    return "".join("".join(flat_coin(x + (1.6 if i % 3 == 1 else 0), base - i * 6.4) for i in range(count)) for x, base, count in columns)


def gem(x, y, s, top="#9be8ff", mid="#39aee0", low="#1a6ca8", edge="#12507e"):
    return (f'<g transform="translate({num(x)} {num(y)}) scale({num(s)})">'
            + path("M-18-22H18L30-7L0 27L-30-7Z", mid, f'stroke="{edge}" stroke-width="2.6" stroke-linejoin="round"')
            + path("M-18-22L-10-7H-30Z", top) + path("M18-22L10-7H30Z", low) + path("M-18-22H18L10-7H-10Z", "#d6f7ff")
            + path("M-30-7H-10L0 27Z", mid) + path("M-10-7H10L0 27Z", top, 'opacity=".85"') + path("M10-7H30L0 27Z", low) + "</g>")


CHIPS = {"red": ("#c8303a", "#8b1822"), "blue": ("#2f6fb5", "#1c4577"), "green": ("#2c8f5a", "#175a37"), "black": ("#3a3d48", "#1c1e26"),
         "purple": ("#8347a8", "#54296f")}


def chip_face(x, y, r, color, dark, sign="Spades"):
    """Seen from above: six pale insets, an inner ring, a suit sign."""
    inset = "".join(f'<path d="M-5.6-35.2A35.6 35.6 0 0 1 5.6-35.2L4.2-26.4A26.6 26.6 0 0 0-4.2-26.4Z" fill="#fff6e2" transform="rotate({i * 60})"/>' for i in range(6))
    body = (circle(0, 0, 35, color, f'stroke="{dark}" stroke-width="2"') + inset + circle(0, 0, 24.6, dark) + circle(0, 0, 22.4, "#fff6e2") + circle(0, 0, 20, color)
            + suit(sign, 0, 0, 23, "#fff6e2") + path("M-31-12A33 33 0 0 1 12-31L10-26A28 28 0 0 0-26-10Z", "#fff", 'opacity=".28"'))
    return f'<g transform="translate({num(x)} {num(y)}) scale({num(r / 36)})">{body}</g>'


def flat_chip(x, y, color, dark, w=26, h=10, t=7):
    spots = "".join(path(f"M{num(x + a * w)} {num(y + h * math.sqrt(1 - a * a))}L{num(x + b * w)} {num(y + h * math.sqrt(1 - b * b))}v{num(t)}"
                         f"L{num(x + a * w)} {num(y + h * math.sqrt(1 - a * a) + t)}Z", "#fff6e2") for a, b in ((-.9, -.66), (-.16, .16), (.66, .9)))
    return (path(f"M{num(x - w)} {num(y)}v{t}a{w} {h} 0 0 0 {2 * w} 0v{-t}Z", dark) + spots
            + f'<ellipse cx="{num(x)}" cy="{num(y)}" rx="{w}" ry="{h}" fill="{color}" stroke="{dark}" stroke-width="1"/>'
            + f'<ellipse cx="{num(x)}" cy="{num(y)}" rx="{num(w * .66)}" ry="{num(h * .64)}" fill="none" stroke="#fff6e2" stroke-width="1.8"/>')


def money():
    defs = f"<defs>{COIN_DEFS}</defs>"
    save("common/icon_coin", 64, 64, defs + coin_face(32, 32, 31))
    for i in range(7):  # half a turn, for coins in flight
        squeeze = abs(math.cos(math.pi * i / 7))
        lean = 5 * math.sin(math.pi * i / 7) * (1 if i < 4 else -1)
        rim = (f'<ellipse cx="{num(32 + lean)}" cy="32" rx="{num(max(30 * squeeze, 3))}" ry="31" fill="#a8681a" stroke="#7d4a10" stroke-width="1"/>'
               if i else "")
        save(f"common/goldsAni_0{i + 1}", 64, 64, defs + rim + coin_face(32, 32, 31, max(squeeze, .1)))
    save("common/coins_1", 80, 72, defs + pile([(40, 52, 3)]))
    save("common/coins_2", 112, 88, defs + pile([(38, 46, 5), (74, 50, 3), (52, 68, 2)]))
    save("common/coins_3", 150, 116, defs + pile([(52, 66, 8), (96, 68, 6), (30, 82, 4), (76, 84, 5), (120, 84, 3), (54, 98, 2), (100, 98, 1)])
         + coin_face(122, 92, 17))
    save("common/icon_diamond", 64, 64, gem(32, 31, .98))
    save("common/gems", 120, 96, gem(38, 42, .9) + gem(84, 44, .8) + gem(61, 62, 1.1))
    for i, (name, (color, dark)) in enumerate(CHIPS.items()):
        save(f"common/chip_{name}", 72, 72, chip_face(36, 36, 35, color, dark, list(SUITS)[i % 4]))
        save(f"common/chip_flat_{name}", 56, 30, flat_chip(28, 11.5, color, dark))
    red, blue, green, black = (CHIPS[k] for k in ("red", "blue", "green", "black"))
    save("common/icon_chip", 64, 64, chip_face(32, 32, 31, *red))
    save("common/chips", 128, 96, "".join(flat_chip(x, base - 7 * i, *color) for x, base, count, color in
         ((44, 50, 5, blue), (92, 54, 4, black), (66, 74, 4, red)) for i in range(count)))
    save("common/dealer", 48, 48, f"<defs>{radial('d', [(0, '#ffffff'), (.75, '#f8ecd2'), (1, '#d8c196')], .42, .35, .7)}</defs>" + circle(24, 25.6, 21.5, "#140a05", 'opacity=".35"')
         + circle(24, 23.4, 21, "url(#d)", 'stroke="#8d6d3c" stroke-width="1.4"') + circle(24, 23.4, 16.6, "none", f'stroke="{GOLD_DARK}" stroke-width="1.4"')
         + path(text_path("D", 24.4, 32, 24), "#43260f"))


def light():
    save("common/glow", 128, 128, f"<defs>{radial('g', [(0, ('#fff4c8', .95)), (.3, ('#ffdf80', .55)), (.65, ('#ffc94a', .16)), (1, ('#ffc94a', 0))])}</defs>" + circle(64, 64, 64, "url(#g)"))
    save("common/shadow_round", 128, 128, f"<defs>{radial('g', [(0, ('#04100b', .6)), (.5, ('#04100b', .38)), (.8, ('#04100b', .1)), (1, ('#04100b', 0))])}</defs>" + circle(64, 64, 64, "url(#g)"))
    rays = "".join(path(f"M128 128L{num(128 + 128 * math.cos(a - .11))} {num(128 + 128 * math.sin(a - .11))}L{num(128 + 128 * math.cos(a + .11))} {num(128 + 128 * math.sin(a + .11))}Z", "url(#r)")
                   for a in (math.tau * i / 14 for i in range(14)))
    shade = '<radialGradient id="r" gradientUnits="userSpaceOnUse" cx="128" cy="128" r="126"><stop stop-color="#fff1b8" stop-opacity=".75"/><stop offset="1" stop-color="#ffd35a" stop-opacity="0"/></radialGradient>'
    save("common/rays", 256, 256, f"<defs>{shade}</defs>{rays}")
    save("common/white", 8, 8, rect(0, 0, 8, 8, 0, "#fff"))


def logo():
    """The name on a wood sign, two cards behind it."""
    defs = gradient("g", [(0, "#fff3bf"), (.48, "#f8c956"), (.52, "#e9a52f"), (1, "#ffdf86")]) + gradient("w", [(0, "#7d4b2d"), (1, "#3a1f13")])
    def card(name, x, turn):
        return (f'<g transform="translate({x} 56) rotate({turn})">' + rect(-31, -44, 62, 88, 8, "#1a0d07", 'opacity=".35" transform="translate(2 4)"')
                + rect(-31, -44, 62, 88, 8, "#fdf7e8", 'stroke="#b79f70" stroke-width="1.4"') + suit(name, 0, -10, 44) + "</g>")
    fan = card("Clubs", 146, -20) + card("Diamonds", 195, -7) + card("Spades", 245, 7) + card("Hearts", 294, 20)
    plank = "M34 84Q220 66 406 84Q424 86 424 102V144Q424 160 406 162Q220 178 34 162Q16 160 16 144V102Q16 86 34 84Z"
    words = text_path("Card Room", 220, 143, 59, "serif", track=.6)
    corners = "".join(suit(s, x, 123, 17, GOLD) for s, x in (("Spades", 38), ("Hearts", 402)))
    save("common/logo", 440, 190, f"<defs>{defs}</defs>{fan}" + path(plank, "#140a05", 'opacity=".4" transform="translate(0 6)"')
         + path(plank, "url(#w)", f'stroke="{GOLD}" stroke-width="3"')
         + line("M40 91Q220 74 400 91M40 155Q220 171 400 155", GOLD, 1.2, 'opacity=".7"') + corners
         + path(words, "#1d0d06", 'transform="translate(0 3.4)" stroke="#1d0d06" stroke-width="4" stroke-linejoin="round"') + path(words, "url(#g)"))


def main():
    panels()
    buttons()
    controls()
    icons()
    money()
    light()
    logo()


if __name__ == "__main__":
    main()
