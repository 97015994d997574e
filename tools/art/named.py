#!/usr/bin/env python3
"""Draws the pictures that views choose by name while they run: signs, tabs, rewards, emoji, seat colours."""
import math

import deck
from common import (BUTTONS, CHIPS, COIN_DEFS, button, chip_face, coin_face, flat_chip, flat_coin, gem, pile, soft, star_path, wifi)
from kit import *

COINS = f"<defs>{COIN_DEFS}</defs>"


def signs():
    """Small ribbons laid over a player or a result. Blank: the word comes in the player's language."""
    gold, red, grey = ("#ffd768", "#dc9428", "#7a4a10"), ("#e4594c", "#a81f26", "#5c0e16"), ("#a9a39a", "#6f6a63", "#3a3733")
    green, blue = ("#63c684", "#238050", "#0e4528"), ("#6fb0de", "#2c6599", "#123552")
    for target, (top, low, dark) in (("cards/sign_winner", gold), ("cards/sign_lost", red), ("cards/sign_drop", grey), ("cards/sign_declaring", blue),
                                     ("cards/sign_declared", green), ("teenpatti/copy00_sign_winner", gold), ("teenpatti/copy00_sign_lost", red),
                                     ("teenpatti/copy00_sign_drop", grey), ("teenpatti/sign_draw", blue), ("malay/sign_win", green)):
        save(target, 156, 46, f"<defs>{gradient('r', [(0, top), (1, low)])}</defs>"
             + path("M2 10H22V42H2L9 26ZM154 10H134V42H154L147 26Z", low, f'stroke="{dark}" stroke-width="1"') + rect(12, 5, 132, 38, 7, dark, 'opacity=".45"')
             + rect(12, 3, 132, 37, 7, "url(#r)", f'stroke="{dark}" stroke-width="1.6"') + rect(15, 6, 126, 31, 4.5, "none", 'stroke="#fff3cf" stroke-width="1" opacity=".55"'))


def table_pictures():
    for i in range(4):
        save(f"cards/copy00_wifi{i + 1}", 48, 48, wifi(i))
    for target, look in (("cards/btn_sort", "wood"), ("cards/btn_group", "wood"), ("cards/btn_declare1", "gold"), ("cards/btn_declare3", "green"), ("teenpatti/btn_show", "gold"),
                         ("lobby/lobby_btn1", "gold"), ("lobby/lobby_btn1_gray", "grey"), ("lobby/btn_grey", "grey")):
        button(target, look)
    save("cards/copy00_btn_nouser", 160, 160, f"<defs>{radial('b', [(0, '#2a6b53'), (1, '#0d3829')])}</defs>" + rect(0, 0, 160, 160, 0, "url(#b)") + line("M80 50V110M50 80H110", "#dcebdd", 11, 'opacity=".85"'))
    for target in ("cards/coin_small", "cards/gold", "img_textfix/gold"):
        save(target, 32, 32, COINS + coin_face(16, 16, 15))
    for target in ("cards/chip", "img_textfix/chip"):
        save(target, 32, 32, chip_face(16, 16, 15, *CHIPS["red"]))
    save("common/icon_coin2", 48, 48, COINS + coin_face(24, 24, 23))
    save("cards/bg_table_golds", 72, 56, COINS + pile([(26, 30, 4), (48, 33, 3), (36, 43, 2)]))
    save("common/teenPatti_diamond", 72, 56, gem(24, 26, .56) + gem(49, 27, .5) + gem(37, 36, .66))
    save("cards/bg_table_chip", 72, 56, "".join(flat_chip(x, b - 5 * i, *CHIPS[c], w=16, h=6, t=5) for x, b, n, c in ((22, 30, 4, "blue"), (50, 32, 3, "black"), (36, 43, 3, "red")) for i in range(n)))
    for target, body in (("cards/bg_table_goldsscore", COINS + coin_face(20, 20, 15)), ("cards/bg_table_chipscore", chip_face(20, 20, 15, *CHIPS["red"]))):
        save(target, 130, 40, rect(2, 2, 126, 36, 18, "#04150e", 'fill-opacity=".6" stroke="#f3dfa4" stroke-opacity=".4" stroke-width="1.4"') + body, (40, 19, 20, 19))
    for name, color in (("blue", "blue"), ("red", "red")):  # one dot for each past result
        save(f"lobby/pop_msg_{name}", 28, 28, circle(14, 15, 12, "#000", 'opacity=".3"') + circle(14, 14, 12, CHIPS[color][0], f'stroke="#fff6e2" stroke-width="2"') + circle(10.5, 10, 3, "#fff", 'opacity=".5"'))


def goals():
    """What a hand still needs, and what it has."""
    save("common/goal_open", 40, 40, circle(20, 20, 16, "#140a05", f'fill-opacity=".55" stroke="#fff6e2" stroke-opacity=".55" stroke-width="2.6"'))
    save("common/goal_met", 40, 40, f"<defs>{gradient('g', [(0, '#63c684'), (1, '#238050')])}</defs>" + circle(20, 20, 17, "url(#g)", 'stroke="#c9f5cf" stroke-width="2"') + line("M12 21L18 27L29 14", "#fff", 4.4))


def pointer():
    """A needle on its hub: it stops at the seat that deals."""
    gold = gradient("g", [(0, "#fff0b0"), (.5, "#f6c244"), (1, "#c07a1c")])
    edge = 'stroke="#7a4a12" stroke-width="2" stroke-linejoin="round"'
    save("table/pointer", 150, 150, f"<defs>{gold}{radial('w', [(0, '#6d4026'), (1, '#2b170d')])}</defs>" + circle(75, 79, 62, "#000", 'opacity=".3"')
         + circle(75, 75, 61, "url(#w)", 'stroke="url(#g)" stroke-width="5"') + circle(75, 75, 49, "none", 'stroke="#f0b93a" stroke-width="1.5" opacity=".5"')
         + path("M75 13L97 48H84V112L75 104L66 112V48H53Z", "url(#g)", edge) + path("M75 17V103L67.5 109.5V46.5H56Z", "#fff", 'opacity=".28"')
         + circle(75, 75, 19, "url(#g)", edge) + suit("Spades", 75, 75, 22, "#5a3210"))


def segment(target, on, ends):
    """One piece of a row of tabs that touch each other."""
    left, right = (18 if "l" in ends else 3), (18 if "r" in ends else 3)
    shape = f"M{2 + left} 2H{78 - right}Q78 2 78 {2 + right}V{50 - right}Q78 50 {78 - right} 50H{2 + left}Q2 50 2 {50 - left}V{2 + left}Q2 2 {2 + left} 2Z"
    top, mid, low, _, shine = BUTTONS["gold" if on else "wood"]
    save(target, 80, 52, f"<defs>{gradient('b', [(0, top), (.5, mid), (1, low)])}</defs>" + path(shape, "url(#b)", f'stroke="{shine if on else "#2c180e"}" stroke-width="1.6"'), (22, 22, 22, 22))


def tabs():
    for name, ends in (("copy00_chat_left", "l"), ("chat_c", ""), ("copy00_chat_right", "r")):
        segment(f"cards/{name}_y", True, ends)
        segment(f"cards/{name}_n", False, ends)
    for name, fill, edge in (("tab_normal", "#55321f", "#8a5a38"), ("tab_select1", "#cfe9f7", "#3f86c2"), ("tab_select2", "#fff0bd", GOLD), ("tab_select3", "#dff3cf", GREEN)):
        save(f"ranklist/{name}", 80, 64, path("M2 64V24Q2 3 23 3H57Q78 3 78 24V64Z", fill, f'stroke="{edge}" stroke-width="2.4"'), (28, 28, 28, 8))
    for target, fill, edge in (("mail/mail_bar_yellow", "#fff0bd", "#d9a53a"), ("mail/bar_lobbychat_green", "#bfe8b8", "#3f9a5c"), ("store/buy_bar_purple", "#e5cdf3", "#8347a8"),
                               ("jiesuan/js_green", "#cdeccb", "#4c9a5f"), ("jiesuan/js_red", "#f8d0c4", "#c4564a"), ("jiesuan/js_grey", "#e9e2d3", "#b3a78f"), ("lobby/ph_bg1", "#ffe8a4", "#d9a53a"),
                               ("teenpatti/r5_yellow", "#ffeebb", "#e0a53a"), ("teenpatti/r5_green", "#cdeccb", "#4c9a5f"), ("teenpatti/r5_red", "#f8d0c4", "#c4564a"), ("teenpatti/r5_gray", "#e9e2d3", "#b3a78f")):
        save(target, 48, 48, rect(1, 2.4, 46, 45, 11, "#5c3a1e", 'opacity=".2"') + rect(1, 1, 46, 44.4, 11, fill, f'stroke="{edge}" stroke-width="1.5"'), (15, 15, 15, 17))
    save("jiesuan/group", 36, 36, rect(1, 1, 34, 34, 9, "#fff", 'stroke="#43260f" stroke-opacity=".35" stroke-width="1.4"'), (12, 12, 12, 12))
    save("jiesuan/tray", 48, 48, rect(1, 1, 46, 46, 13, "#1b6a4c", 'stroke="#0a3527" stroke-width="2"'), (16, 16, 16, 16))
    save("jiesuan/own", 56, 56, rect(4, 4, 48, 48, 14, "none", 'stroke="#ffe49a" stroke-width="7" opacity=".45"') + rect(4, 4, 48, 48, 14, "none", 'stroke="#f0b93a" stroke-width="4"'), (20, 20, 20, 20))
    for name, fill, edge in (("box_green", "#2f8f57", "#1c5f38"), ("box_red", "#c4202e", "#86121d")):
        save(f"jiesuan/{name}", 40, 40, rect(1, 1, 38, 38, 10, fill, f'stroke="{edge}" stroke-width="1.5"'), (13, 13, 13, 13))
    for name, color in (("yellowl", "#e0a53a"), ("greenline", "#4c9a5f"), ("redl", "#c4564a"), ("grayl", "#b3a78f")):
        save(f"teenpatti/r5_{name}", 32, 4, rect(0, 1, 32, 2, 1, color), (4, 1, 4, 1))
    for name, color in (("wihte", "#fffaf0"), ("blue", "#6fb0de"), ("green", "#6ccf8a"), ("purple", "#b483d6")):
        save(f"lobby/chat_{name}", 44, 44, circle(22, 22, 18, color, 'stroke="#7a5a34" stroke-width="2.4"') + line("M11 16Q14 9 21 8", "#fff", 3, 'opacity=".6"'))
    for name, edge, fill in (("border_flag", "#b99b6a", "#fffaf0"), ("border_flag1", GOLD, "#fff0bd")):
        save(f"roleinfo/{name}", 56, 56, rect(3, 3, 50, 50, 14, fill, f'stroke="{edge}" stroke-width="3"'), (19, 19, 19, 19))


def areas():
    """Pennants: no country's own."""
    colors = ("#d04a3c", "#fff6e2", "#2f8f57", "#3f86c2", "#f0b93a")
    for i in range(10):
        a, b, c = colors[i % 5], colors[(i + 1 + i // 5) % 5], colors[(i + 2 + i // 5) % 5]
        bands = [rect(0, 16 * k, 72, 16, 0, x) for k, x in enumerate((a, b, c))] if i < 5 else [rect(24 * k, 0, 24, 48, 0, x) for k, x in enumerate((a, b, c))]
        save(f"roleinfo/area_{i}", 72, 48, f'<clipPath id="c">{rect(1, 1, 70, 46, 6, "#000")}</clipPath><g clip-path="url(#c)">{"".join(bands)}</g>' + circle(36, 24, 11, "#fff6e2")
             + suit(list(SUITS)[i % 4], 36, 24, 15) + rect(1, 1, 70, 46, 6, "none", 'stroke="#43260f" stroke-width="1.6" opacity=".6"'))


def rewards():
    piles = ([(40, 58, 2)], [(40, 56, 5)], [(30, 54, 4), (52, 62, 2)], [(26, 52, 5), (54, 54, 4), (40, 66, 2)], [(40, 46, 6), (22, 58, 4), (58, 60, 5)], [(32, 46, 7), (58, 48, 6), (24, 62, 3), (46, 66, 4), (68, 64, 2)])
    for i, columns in enumerate(piles):
        left, right = min(x for x, _, _ in columns) - 23, max(x for x, _, _ in columns) + 24
        top, foot = min(base - 6.4 * count for _, base, count in columns) - 3, max(base for _, base, _ in columns) + 15
        size = min(1, 92 / (right - left), 84 / (foot - top))
        save(f"sevensign/sign_gold{i + 1}", 92, 84, COINS + f'<g transform="translate(46 42) scale({num(size)}) translate({num(-(left + right) / 2)} {num(-(top + foot) / 2)})">'
             + pile(columns) + "</g>")
    chest = (path("M8 44Q10 16 30 14H76Q96 16 98 44Z", "#7a4527", 'stroke="#2c150a" stroke-width="2.4"') + "".join(flat_coin(x, y) for x, y in ((34, 44), (70, 44), (52, 39), (52, 47)))
             + path("M6 50H100V84Q100 90 94 90H12Q6 90 6 84Z", "#93582f", 'stroke="#2c150a" stroke-width="2.4"') + path("M6 50H100V58H6ZM20 50H30V90H20ZM76 50H86V90H76Z", GOLD, f'stroke="{GOLD_DARK}" stroke-width="1"')
             + path("M44 52H62V66Q53 76 44 66Z", GOLD_LIGHT, f'stroke="{GOLD_DARK}" stroke-width="1.6"') + circle(53, 61, 3, "#43260f"))
    save("sevensign/sign_gold7", 106, 94, COINS + chest)
    gems = ([(46, 44, .8)], [(32, 42, .66), (60, 48, .72)], [(30, 36, .62), (62, 38, .62), (46, 54, .76)], [(24, 34, .56), (66, 34, .56), (45, 30, .5), (34, 54, .68), (60, 56, .7)])
    for i, spots in enumerate(gems):
        save(f"store/gems{i + 1}", 92, 84, "".join(gem(*s) for s in spots))
    bowl = path("M8 52H98Q94 88 53 88Q12 88 8 52Z", "#8347a8", 'stroke="#3d1a56" stroke-width="2.4"') + line("M14 60Q53 68 92 60", GOLD, 3)
    save("store/gems5", 106, 94, "".join(gem(x, y, s) for x, y, s in ((28, 38, .55), (78, 38, .55), (53, 28, .66), (40, 48, .6), (66, 48, .6))) + bowl)
    save("store/gems6", 106, 94, gem(53, 52, 1.5) + gem(20, 70, .5) + gem(88, 70, .5) + "".join(path(star_path(x, y, r, r * .3, 4), "#fff") for x, y, r in ((30, 14, 8), (86, 20, 6), (70, 8, 4))))
    for name, (top, mid, low, lip, _) in (("yellow", BUTTONS["gold"]), ("red", BUTTONS["red"]), ("blue", BUTTONS["blue"])):
        save(f"store/buy_{name}", 96, 96, f"<defs>{gradient('b', [(0, top), (1, low)])}</defs>" + path(star_path(48, 49.5, 45, 38, 14), lip) + path(star_path(48, 47, 45, 38, 14), "url(#b)") + circle(48, 47, 33, "none", 'stroke="#fff6e2" stroke-width="1.5" opacity=".6"'))
    for name, fill, edge in (("sign_bg2", "#fffaf0", "#cdb68a"), ("sign_bg3", "#ffe08f", "#dca53c"), ("sign_bg4", "#fff0c4", "#d8b86c")):
        save(f"sevensign/{name}", 64, 64, rect(2, 4, 60, 59, 14, "#5c3a1e", 'opacity=".25"') + rect(2, 2, 60, 58, 14, fill, f'stroke="{edge}" stroke-width="2.4"'), (20, 20, 20, 22))
    for i, (light, dark) in enumerate((("#b483d6", "#6d2f96"), ("#ffd768", "#d98f1e"), ("#f08a72", "#aa2e2a"))):
        save(f"activity/luckspin_bonus{i + 1}", 112, 112, f"<defs>{radial('b', [(0, light), (1, dark)], .5, .35, .7)}</defs>" + circle(56, 56, 52, "url(#b)", 'stroke="#fff3cf" stroke-width="3.4"') + circle(56, 56, 45, "none", 'stroke="#fff" stroke-width="1.2" opacity=".4"'))
    for i, color in enumerate(("#ffd768", "#c99af0", "#ff8f78")):
        save(f"activity/luckspin_light{i + 1}", 160, 160, f"<defs>{radial('g', [(0, (color, .9)), (.55, (color, .45)), (1, (color, 0))])}</defs>" + circle(80, 80, 80, "url(#g)"))
    save("levelup/privatetable", 92, 84, f'<ellipse cx="46" cy="46" rx="42" ry="25" fill="#3a1f13"/><ellipse cx="46" cy="42" rx="42" ry="25" fill="#8a5735"/><ellipse cx="46" cy="41" rx="34" ry="18.5" fill="#1f7355" stroke="{GOLD}" stroke-width="1.6"/>'
         + line("M38 38V31A8 8 0 0 1 54 31V38", "#dfe5ea", 4.4) + rect(31, 36, 30, 23, 5, GOLD, f'stroke="{GOLD_DARK}" stroke-width="1.6"') + circle(46, 46, 3.4, "#43260f") + rect(44.6, 47, 2.8, 7, 1, "#43260f"))
    save("winning_goals/goal_default", 96, 104, f"<defs>{gradient('s', [(0, '#4f9a86'), (1, '#17513c')])}</defs>" + path("M48 4L88 15V50Q86 82 48 100Q10 82 8 50V15Z", "url(#s)", f'stroke="{GOLD}" stroke-width="4" stroke-linejoin="round"')
         + path("M48 4V100Q10 82 8 50V15Z", "#fff", 'opacity=".12"') + path(star_path(48, 51, 24, 11), "#fff6e2"))


def ranks():
    """Four seasons' emblems, each with one wing more, and their cards; the places 1 to 4 of a round."""
    metals = (("#e9a878", "#a35a2c", "#5e2d12"), ("#f1f4f7", "#98a5b3", "#4b5763"), ("#ffe79a", "#e0a02c", "#7d4e10"), ("#d3f3ff", "#4f9fd6", "#1c4c80"))
    for i, (light, mid, dark) in enumerate(metals):
        wings = "".join(path(f"M{48 + s * 18} {44 + k * 11}Q{48 + s * 40} {40 + k * 10} {48 + s * (45 - k * 5)} {22 + k * 13}Q{48 + s * 46} {48 + k * 12} {48 + s * 18} {56 + k * 11}Z", mid, f'stroke="{dark}" stroke-width="1.4"') for k in range(i) for s in (-1, 1))
        save(f"common/icon_level{i + 1}", 96, 96, f"<defs>{gradient('m', [(0, light), (1, mid)], 0, 0, .7, 1)}</defs>{wings}" + path("M48 10L74 20V48Q72 74 48 88Q24 74 22 48V20Z", "url(#m)", f'stroke="{dark}" stroke-width="3" stroke-linejoin="round"')
             + path("M48 17L67 25V47Q66 67 48 79Z", dark, 'opacity=".18"') + suit(("Clubs", "Diamonds", "Hearts", "Spades")[i], 48, 47, 34, dark) + (path("M34 12L37 1L44 7L48-1L52 7L59 1L62 12Z", GOLD, f'stroke="{GOLD_DARK}" stroke-width="1.4" transform="translate(0 3)"') if i == 3 else ""))
        save(f"roleinfo/season_bg{i + 1}", 120, 120, f"<defs>{gradient('m', [(0, light), (1, mid)], 0, 0, 1, 1)}</defs>" + rect(3, 3, 114, 114, 20, "url(#m)", f'stroke="{dark}" stroke-width="2.4"') + rect(9, 9, 102, 102, 15, "none", 'stroke="#fff" stroke-width="1.6" opacity=".55"'), (26, 26, 26, 26))
        look = (metals[2], metals[1], metals[0], ("#c9c0b0", "#8b8171", "#4a4338"))[i]
        save(f"malay/flag_{i + 1}", 48, 60, path("M5 2H43V56L24 45L5 56Z", look[1], f'stroke="{look[2]}" stroke-width="2"') + path("M5 2H24V45L5 56Z", look[0], 'opacity=".6"') + path(text_path(str(i + 1), 24, 34, 28), "#fff8e4", f'stroke="{look[2]}" stroke-width="1.2"'))


def malay():
    """Each seat has a colour: it marks that player's melds on the table."""
    for i, (color, dark) in enumerate((("#e8b33a", "#7d4e10"), ("#3f86c2", "#143a5e"), ("#d04a3c", "#631414"), ("#36a565", "#12502f"))):
        save(f"malay/img_p{i + 1}", 36, 36, circle(18, 19, 16, "#000", 'opacity=".25"') + circle(18, 18, 16, color, 'stroke="#fff6e2" stroke-width="2.4"') + path(text_path(str(i + 1), 18, 25, 20), "#fffaf0"))
        save(f"malay/card_bg{i + 1}", 40, 48, rect(3, 3, 34, 42, 6, color, 'stroke="#fff6e2" stroke-width="2.2"') + rect(7, 7, 26, 34, 3, dark, 'opacity=".4"'))
        save(f"malay/pot_p{i + 1}", 24, 24, circle(12, 12, 9.5, color, 'stroke="#fff6e2" stroke-width="2"'))
        save(f"malay/border_p{i + 1}", 48, 48, rect(2.5, 2.5, 43, 43, 11, color, f'fill-opacity=".16" stroke="{color}" stroke-width="3.4"'), (16, 16, 16, 16))
    full = deck.joker()
    # the corner star gives way to the rank that the joker stands for
    star = 'M21.5 9.5L25 17.6'
    cut = full.index(f'<path d="{star}')
    deck.card("malay/joker1", full[:cut] + full[full.index("/>", cut) + 2:])
    for rank in range(1, 15):
        text = {1: "A", 11: "J", 12: "Q", 13: "K", 14: "A"}.get(rank, str(rank))
        save(f"malay/joker_{rank}", 50, 38, path(text_path(text, 24.5, 36, 46, "lato", stretch=.74 if rank == 10 else .95, track=-1 if rank == 10 else 0), deck.JESTER["main"]))


def hands():
    def hand(down):
        finger = 13 if down else 0
        shape = (f"M34 {10 + finger}Q34 {3 + finger} 41 {3 + finger}Q48 {3 + finger} 48 {10 + finger}V40Q50 35 56 36Q61 37 61 42Q64 38 69 40Q73 42 73 46Q77 43 81 46Q84 48 84 54V70Q84 92 62 94H52Q42 94 36 84L20 62Q16 55 22 51Q27 48 31 53L34 57Z")
        waves = "".join(f'<circle cx="41" cy="16" r="{r}" fill="none" stroke="{GOLD_LIGHT}" stroke-width="3" opacity="{o}"/>' for r, o in ((9, .95), (14, .55))) if down else ""
        return (path(shape, "#000", 'opacity=".28" transform="translate(2 4)"') + waves + path(shape, "#fff2dc", 'stroke="#5a3418" stroke-width="3" stroke-linejoin="round"') + line("M48 42V56M61 44V57M73 48V58", "#5a3418", 2.4, 'opacity=".55"'))
    for up, down in (("tutorial/hand1", "tutorial/hand2"), ("teenpatti/copy01_hand1", "teenpatti/copy01_hand2")):
        save(up, 100, 104, hand(False))
        save(down, 100, 104, hand(True))


def banners():
    """Senders of letters that are no player's."""
    def banner(index, light, dark, body):
        save(f"mail/mail_banner{index}", 160, 160, f"<defs>{radial('b', [(0, light), (1, dark)])}{COIN_DEFS}</defs>" + rect(0, 0, 160, 160, 0, "url(#b)") + circle(80, 80, 58, "#fff", 'opacity=".14"') + body)
    gold = f'stroke="{GOLD_DARK}" stroke-width="3" stroke-linejoin="round"'
    banner(0, "#8fc7f0", "#2c6599", path(star_path(80, 84, 48, 22), GOLD, gold) + path("M80 44L92 68L80 84L68 68Z", "#fff", 'opacity=".4"') + path("M64 92L80 76L96 92M64 106L80 90L96 106", "none", 'stroke="#7d4e10" stroke-width="6" stroke-linejoin="round" stroke-linecap="round"'))
    banner(1, "#f6a79a", "#b3303c", rect(42, 76, 76, 48, 5, "#fff6e2", 'stroke="#a88552" stroke-width="2"') + rect(36, 60, 88, 20, 5, "#fffdf7", 'stroke="#a88552" stroke-width="2"') + path("M73 60H87V124H73Z", GOLD)
           + line("M80 58C58 58 52 40 62 36C72 32 80 46 80 58C80 46 88 32 98 36C108 40 102 58 80 58", GOLD, 7))
    banner(2, "#ffe08a", "#c77d17", line("M54 50H38C38 72 46 80 60 82M106 50H122C122 72 114 80 100 82", "#8f5a12", 7) + path("M52 38H108V66C108 88 94 96 86 98V110H98V122H62V110H74V98C66 96 52 88 52 66Z", "#fff3c0", 'stroke="#8f5a12" stroke-width="3.4" stroke-linejoin="round"') + path(star_path(80, 66, 16, 7), "#d98f1e"))
    banner(5, "#d9bcf2", "#6a3d96", path(star_path(80, 76, 44, 19), GOLD, gold) + path(star_path(40, 112, 16, 7), GOLD, gold) + path(star_path(120, 112, 16, 7), GOLD, gold))
    banner(3, "#9fdcae", "#238050", "".join(circle(x, 62, 15, c) + path(f"M{x - 25} 122C{x - 25} 94 {x - 14} 84 {x} 84S{x + 25} 94 {x + 25} 122Z", c) for x, c in ((104, "#cfeccb"), (62, "#fff6e2"))) + circle(120, 116, 16, GOLD, gold) + line("M120 107V125M111 116H129", "#43260f", 5))


# --- emoji --------------------------------------------------------------------------------------

INK_BROWN = "#4a2a14"
HEART = "M0 9C-10 2-14-3-14-8C-14-13-10-15-7-15C-3-15-1-13 0-10C1-13 3-15 7-15C10-15 14-13 14-8C14-3 10 2 0 9Z"


def eyes(kind, shift=0.0):
    out = ""
    for side in (-1, 1):
        x = 48 + side * 15
        if kind == "dot" or kind == "wink" and side < 0:
            out += f'<ellipse cx="{num(x + shift)}" cy="41" rx="5" ry="6.6" fill="{INK_BROWN}"/>' + circle(x + shift + 1.6, 38.4, 1.8, "#fff")
        elif kind in ("happy", "wink"):
            out += line(f"M{x - 7} 43Q{x} 33 {x + 7} 43", INK_BROWN, 4.4)
        elif kind == "closed":
            out += line(f"M{x - 7} 40Q{x} 47 {x + 7} 40", INK_BROWN, 4.2)
        elif kind == "heart":
            out += path(HEART, "#e0343f", f'transform="translate({x} 42) scale({num(.78 + shift)})"')
        elif kind == "star":
            out += path(star_path(x, 41, 10 + shift, 4.6), "#fff", f'stroke="#c2701a" stroke-width="1.6" stroke-linejoin="round"')
        elif kind == "angry":
            out += circle(x, 44, 4.6, INK_BROWN) + line(f"M{x + side * 8} 32L{x - side * 6} 38", INK_BROWN, 4.4)
        elif kind == "wide":
            out += circle(x, 40, 8.4, "#fff") + circle(x, 40, 3.6, INK_BROWN)
        elif kind == "shades":
            out += rect(x - 13, 32, 26, 17, 7, "#23262f") + line(f"M{x - 7} 37L{x - 2} 37", "#fff", 2.4, 'opacity=".6"')
    return out + (line("M36 36H60M20 37L14 35M76 37L82 35", "#23262f", 4) if kind == "shades" else "")


MOUTHS = {
    "smile": line("M32 58Q48 74 64 58", INK_BROWN, 4.6),
    "laugh": path("M28 55Q48 60 68 55Q66 79 48 79Q30 79 28 55Z", "#7c2430") + path("M32 57.6Q48 61.6 64 57.6L63 63Q48 66 33 63Z", "#fff") + path("M38 74Q48 66 58 74Q54 79 48 79Q42 79 38 74Z", "#ef7a78"),
    "sad": line("M34 68Q48 55 62 68", INK_BROWN, 4.6),
    "flat": line("M36 63H60", INK_BROWN, 4.6),
    "oh": f'<ellipse cx="48" cy="65" rx="8" ry="10" fill="#7c2430"/>',
    "tongue": line("M32 57Q48 68 64 57", INK_BROWN, 4.6) + path("M44 63H60V70Q60 79 52 79Q44 79 44 70Z", "#ef7a78", 'stroke="#b5453c" stroke-width="1.6"'),
    "kiss": path("M45 56Q56 58 49 63Q56 68 45 72", "none", f'stroke="{INK_BROWN}" stroke-width="4" stroke-linecap="round" stroke-linejoin="round"'),
}


def emoji(target, eye, mouth, extra="", turn=0.0, lift=0.0, shift=0.0, tint=("#fff0a0", "#ffcf3f", "#e8942a")):
    body = circle(48, 48, 42, "url(#f)", f'stroke="#b8691c" stroke-width="2"') + f'<ellipse cx="36" cy="20" rx="16" ry="6.6" fill="#fff" opacity=".35" transform="rotate(-24 36 20)"/>'
    save(target, 96, 96, f"<defs>{radial('f', [(0, tint[0]), (.6, tint[1]), (1, tint[2])], .42, .34, .75)}</defs><g transform=\"translate(0 {num(lift)}) rotate({num(turn)} 48 48)\">{body}{eyes(eye, shift)}{MOUTHS[mouth]}{extra}</g>")


def tear(x, y, s=1.0):
    return path("M0-10Q8 2 6 7Q4 12 0 12Q-4 12-6 7Q-8 2 0-10Z", "#6fc4f2", f'stroke="#2f86c0" stroke-width="1.4" transform="translate({num(x)} {num(y)}) scale({num(s)})"')


def emojis():
    blush = circle(24, 56, 7, "#f0705c", 'opacity=".4"') + circle(72, 56, 7, "#f0705c", 'opacity=".4"')
    still = (("dot", "smile", ""), ("happy", "laugh", ""), ("wink", "tongue", ""), ("heart", "smile", ""), ("shades", "smile", ""), ("star", "laugh", ""), ("happy", "smile", blush), ("wink", "kiss", path(HEART, "#e0343f", 'transform="translate(76 62) scale(.7)"')),
             ("wide", "oh", ""), ("closed", "flat", path(text_path("z", 74, 28, 26) + text_path("z", 86, 16, 18), "#3f86c2")), ("dot", "sad", tear(28, 58)), ("angry", "sad", ""))
    for i, (eye, mouth, extra) in enumerate(still):
        emoji(f"dynamic_face/face_{i + 1}", eye, mouth, extra, **({"tint": ("#ffc09a", "#f4734a", "#b8302a")} if eye == "angry" else {}))
    frames = 8  # four moods, each a loop of eight frames: 1-8 laughs, 9-16 cries, 17-24 is in love, 25-32 rages
    for i in range(frames):
        wave, next_wave = math.sin(math.tau * i / frames), math.cos(math.tau * i / frames)
        emoji(f"dynamic_face/yel_face{i + 1}", "happy", "laugh", tear(16, 46, .7 + .15 * wave) + tear(80, 46, .7 - .15 * wave), turn=9 * wave, lift=-2.4 * abs(wave))
        drops = "".join(tear(x, 50 + 34 * ((i / frames + start) % 1), .85 * (1 - .5 * ((i / frames + start) % 1))) for x, start in ((31, 0), (31, .5), (65, .25), (65, .75)))
        emoji(f"dynamic_face/yel_face{i + 1 + frames}", "closed", "sad", drops, turn=2.4 * wave)
        hearts = "".join(path(HEART, "#ff6f7c", f'transform="translate({x} {num(30 - 24 * ((i / frames + start) % 1))}) scale({num(.35 + .3 * ((i / frames + start) % 1))})" opacity="{num(1 - ((i / frames + start) % 1) ** 2)}"') for x, start in ((12, 0), (84, .5)))
        emoji(f"dynamic_face/yel_face{i + 1 + 2 * frames}", "heart", "smile", hearts, shift=.14 * wave)
        puffs = "".join(circle(48 + s * (40 + 5 * (i / frames)), 26 - 14 * (i / frames), 3 + 4 * i / frames, "#fff", f'opacity="{num(.85 * (1 - i / frames))}"') for s in (-1, 1))
        emoji(f"dynamic_face/yel_face{i + 1 + 3 * frames}", "angry", "sad", puffs, turn=3 * (1 if i % 2 else -1), tint=("#ffc09a", "#f4734a", "#b8302a"))


def main():
    signs()
    table_pictures()
    pointer()
    goals()
    tabs()
    areas()
    rewards()
    ranks()
    malay()
    hands()
    banners()
    emojis()


if __name__ == "__main__":
    main()
