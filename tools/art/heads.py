#!/usr/bin/env python3
"""Draws the built-in player pictures: 0 is the stand-in for a picture on its way, 1 to 12 are the regulars.

They are shown in a circle, so the corners hold nothing but colour.
"""
from kit import *

DARK = "#3a2320"


def ground(top, low, extra=""):
    return (f"<defs>{radial('b', [(0, top), (1, low)], .5, .42, .68)}</defs>" + rect(0, 0, 160, 160, 0, "url(#b)")
            + circle(80, 74, 58, "#fff", 'opacity=".13"') + extra)


def neck(skin):
    return path("M66 96V122Q80 134 94 122V96Z", skin) + path("M66 104Q80 120 94 104V114Q80 126 66 114Z", "#5a2412", 'opacity=".24"')


def shoulders(color, shade="#000"):
    return (path("M14 166C14 136 36 126 62 120Q80 134 98 120C124 126 146 136 146 166Z", color)
            + path("M84 129Q92 127 98 120C124 126 146 136 146 166H88Z", shade, 'opacity=".13"'))


def face(skin, lip="#b5453c", eye=DARK, brow="#3b241a", blush="#e2604c", smile="open", brows=2.8, nose=True):
    out = "".join(f'<ellipse cx="{x}" cy="80" rx="6.4" ry="8.6" fill="{skin}"/>' + f'<ellipse cx="{x}" cy="80" rx="3" ry="4.6" fill="#7a3418" opacity=".2"/>' for x in (50, 110))
    out += path("M51 70C50 38 110 38 109 70C109 96 96 112 80 112C64 112 51 96 51 70Z", skin)
    out += path("M84 46C104 47 109 56 109 70C109 96 96 112 80 112C95 100 99 84 94 64Z", "#7a3418", 'opacity=".13"')
    out += circle(62, 88, 6.6, blush, 'opacity=".28"') + circle(98, 88, 6.6, blush, 'opacity=".28"')
    for side in (-1, 1):
        x = 80 + side * 13.4
        out += f'<ellipse cx="{x}" cy="76" rx="4.1" ry="5" fill="{eye}"/>' + circle(x + 1.4, 74, 1.5, "#fff")
        out += line(f"M{x - 6.6} 66.4Q{x} {61.6} {x + 6.6} 66.4", brow, brows)
    if nose:
        out += line("M80 78Q84.5 86 79 87", "#7a3418", 2, 'opacity=".55"')
    if smile == "open":
        out += path("M69 94.5Q80 98 91 94.5Q88.5 105 80 105Q71.5 105 69 94.5Z", "#7c2430") + path("M71 95.4Q80 98.4 89 95.4L88 98.2Q80 100.4 72 98.2Z", "#fff")
    elif smile == "lips":
        out += path("M69.4 93.4Q76 93.2 80 94.8Q84 93.2 90.6 93.4Q80 107 69.4 93.4Z", lip) + line("M69 93Q80 101.4 91 93", "#7c2430", 1.5, 'opacity=".8"')
    else:
        out += line("M70 95Q80 102.6 90 95", "#7c2430", 2.8)
    return out


def lashes():
    return line("M61 74.6Q66 69.4 71.6 73M99 74.6Q94 69.4 88.4 73", DARK, 2.2) + line("M61.4 74.4L58.8 72.4M98.6 74.4L101.2 72.4", DARK, 1.8)


def glasses(color, lens="#fff"):
    return "".join(circle(x, 77, 11.4, lens, f'fill-opacity=".2" stroke="{color}" stroke-width="2.8"') for x in (66.4, 93.6)) + line("M77.6 75.6Q80 74 82.4 75.6M55 75L50 73M105 75L110 73", color, 2.4)


def waiting():
    return ground("#5f8f7c", "#2a5546") + circle(80, 66, 27, "#dcebdd") + path("M22 166C22 122 46 106 80 106S138 122 138 166Z", "#dcebdd") + suit("Spades", 80, 138, 27, "#5f8f7c")


def lena():  # long dark hair, a flower
    hair = "#2c1d1c"
    return (ground("#ffd9a0", "#e88f62") + path("M80 26C40 24 38 62 42 86C44 110 30 122 36 140Q60 148 64 120H96Q100 148 124 140C130 122 116 110 118 86C122 62 120 24 80 26Z", hair)
            + neck("#f0be97") + shoulders("#c4303c") + path("M60 121Q80 152 100 121L95 119Q80 134 65 119Z", "#f0be97") + face("#f4c8a2", smile="lips") + lashes()
            + path("M48 78C46 38 62 30 82 32C106 32 114 48 112 78Q108 56 92 45Q68 50 48 78Z", hair) + line("M58 44Q70 34 88 37", "#6b4c46", 2.4)
            + "".join(f'<ellipse cx="111" cy="41" rx="5.6" ry="9" fill="#fff4e8" stroke="#e8a08e" stroke-width="1" transform="rotate({i * 72} 111 50)"/>' for i in range(5)) + circle(111, 50, 4.4, GOLD))


def bruno():  # flat cap, full beard
    hair = "#7a3f1e"
    return (ground("#a9d8d0", "#3f8a86") + neck("#efbd94") + shoulders("#39506b") + path("M62 120L80 140L98 120L106 124L88 158H72L54 124Z", "#f5ead2") + path("M75 138H85L88 166H72Z", "#b8762c")
            + face("#f3c6a0", smile="line", brow="#5c2f16", brows=4)
            + path("M50 78C50 100 56 124 80 126C104 124 110 100 110 78Q106 90 98 91Q88 86 80 90Q72 86 62 91Q54 90 50 78Z", hair) + path("M80 89Q90 85 98 94Q88 97 80 93Q72 97 62 94Q70 85 80 89Z", "#9a5a30")
            + path("M71 98.6Q80 101 89 98.6Q86 106 80 106Q74 106 71 98.6Z", "#fff6ea")
            + path("M44 60C40 30 66 22 88 24C112 26 122 40 118 58Q80 42 44 60Z", "#54697a") + path("M42 62Q76 40 119 58Q122 66 110 64Q76 52 48 68Q40 68 42 62Z", "#33454f")
            + line("M84 25Q82 36 84 47M60 31Q62 42 60 50M106 32Q102 42 104 51", "#33454f", 1.6, 'opacity=".6"') + circle(85, 25, 3.4, "#33454f"))


def ada():  # silver bun, round glasses, pearls
    hair = "#dcd8d6"
    return (ground("#d9c2ee", "#8662ac") + circle(80, 26, 17, hair) + line("M70 22Q80 14 90 24M72 30Q82 22 92 30", "#b4aeb0", 2) + path("M80 30C42 30 42 64 47 88H113C118 64 118 30 80 30Z", hair)
            + neck("#f0c5a6") + shoulders("#2f7a72") + face("#f6d0b2", brow="#9c9492", smile="open") + path("M48 76C44 42 64 32 80 34C98 32 116 42 112 76Q106 52 80 47Q54 52 48 76Z", hair)
            + line("M80 35V46M64 38Q58 46 54 58M96 38Q102 46 106 58", "#b4aeb0", 1.8) + glasses("#a2483c")
            + "".join(circle(80 + 21 * k / 3, 129 - abs(k) ** 1.6 * 1.7, 3.7, "#fffaf2", 'stroke="#cbbca6" stroke-width=".8"') for k in range(-3, 4)))


def arjun():  # turban, fine moustache
    return (ground("#ffe2a6", "#dd9a3c") + neck("#b9774a") + shoulders("#f5ecd8", "#7a5a2c") + line("M80 131V160", "#c48a3a", 2.6) + circle(80, 142, 2.2, "#c48a3a") + circle(80, 152, 2.2, "#c48a3a")
            + face("#c78556", brow="#221612", brows=4, smile="line", blush="#c04a30")
            + path("M50 80C50 104 58 118 80 119C102 118 110 104 110 80Q108 96 97 100Q88 92 80 92Q72 92 63 100Q52 96 50 80Z", "#241814") + path("M71 98.6Q80 101 89 98.6Q86 104 80 104Q74 104 71 98.6Z", "#fff6ea")
            + path("M80 90Q92 87 102 90Q98 97 90 97Q84 97 80 93.6Q76 97 70 97Q62 97 58 90Q68 87 80 90Z", "#3a2720")
            + path("M42 66C32 40 52 12 82 12C112 12 128 40 118 66Q98 46 80 44Q62 46 42 66Z", "#b3263a") + path("M42 66C38 52 52 40 80 24Q66 40 80 44Q60 48 42 66Z", "#d64a54")
            + path("M118 66C122 52 108 40 80 24Q94 40 80 44Q100 48 118 66Z", "#8c1a2c") + line("M48 46Q62 28 80 18M112 46Q98 28 80 18", "#ef8a86", 1.8, 'opacity=".6"')
            + path("M80 26L87 36L80 46L73 36Z", GOLD_LIGHT, f'stroke="{GOLD_DARK}" stroke-width="1.6"') + line("M80 26V10", "#fff6e2", 4) + circle(80, 36, 2.6, "#2f8a60"))


def zola():  # round curls, big hoops
    hair = "#2a1a18"
    curls = "".join(circle(x, y, 15, hair) for x, y in ((38, 66), (34, 48), (44, 30), (62, 19), (82, 15), (101, 21), (117, 34), (126, 52), (121, 70), (116, 86), (43, 84)))
    return (ground("#ffc9b8", "#d8596a") + curls + circle(80, 56, 43, hair) + neck("#80492c") + shoulders("#f2b233", "#8a4a10") + path("M60 121Q80 148 100 121L95 119Q80 134 65 119Z", "#80492c")
            + face("#955a38", lip="#b03a48", brow="#1f1210", smile="open", blush="#d0453c") + lashes() + path("M50 72C48 42 66 38 80 39C94 38 112 42 110 72Q104 54 80 50Q56 54 50 72Z", hair)
            + line("M48 41Q56 28 70 24M92 22Q106 28 112 40", "#5c4038", 3, 'opacity=".7"')
            + "".join(circle(x, 98, 8.6, "none", f'stroke="{GOLD}" stroke-width="3"') for x in (47, 113)))


def finn():  # red mop, freckles
    hair = "#d8602a"
    mop = "".join(circle(x, y, r, hair) for x, y, r in ((50, 52, 12), (58, 38, 14), (74, 30, 15), (92, 30, 15), (106, 40, 13), (111, 54, 11), (84, 42, 15), (66, 46, 11)))
    dots = "".join(circle(x, y, 1.3, "#c2703c") for x, y in ((60, 86), (64, 89), (67, 85), (93, 85), (97, 89), (100, 86), (96, 83.5), (63, 83.5)))
    return (ground("#bfe6a8", "#4f9a5c") + neck("#f3c7a4") + shoulders("#2c5f9a") + path("M56 123Q80 146 104 123L99 120Q80 134 61 120Z", "#fff6e2")
            + face("#f9d6b8", brow="#b04a1c", eye="#2d5a48", smile="open") + dots + mop + line("M56 38Q62 28 74 26M84 28Q96 22 104 34M66 44Q76 34 88 40", "#f39058", 2.6))


def samira():  # a wrapped scarf
    return (ground("#bfe3f2", "#3f83b4") + path("M80 20C34 20 36 66 40 92C42 116 28 128 22 166H138C132 128 118 116 120 92C124 66 126 20 80 20Z", "#2a7f86")
            + face("#e4ad80", lip="#b23c4e", smile="lips", brows=3.2) + lashes()
            + path("M80 20C34 20 36 66 40 92Q46 118 80 122Q114 118 120 92C124 66 126 20 80 20ZM80 45C104 45 108 58 107 72C106 96 94 110 80 110C66 110 54 96 53 72C52 58 56 45 80 45Z", "#35989c", 'fill-rule="evenodd"')
            + path("M42 98Q56 130 118 108Q122 128 104 138Q64 142 42 98Z", "#4cb4b2") + line("M46 106Q66 132 114 116M52 34Q42 54 45 84", "#9be2da", 2, 'opacity=".75"')
            + path("M30 166Q44 134 72 138Q62 150 60 166Z", "#236a70") + circle(110, 116, 4, GOLD_LIGHT, f'stroke="{GOLD_DARK}" stroke-width="1.2"'))


def edgar():  # top hat, white moustache, bow tie
    hair = "#ece6dc"
    return (ground("#e8d3ae", "#a9784a") + neck("#f0bf9c") + shoulders("#2b2f3e") + path("M62 120L80 164L98 120Q80 134 62 120Z", "#fffaf0")
            + path("M80 136L62 127V147ZM80 136L98 127V147Z", "#b3202f", 'stroke="#b3202f" stroke-width="3" stroke-linejoin="round"') + circle(80, 137, 4.6, "#7c1220")
            + face("#f6cbaa", brow="#d2cabd", brows=5, smile="line", blush="#e04f3c") + path("M50 74Q44 82 48 94Q56 90 54 72ZM110 74Q116 82 112 94Q104 90 106 72Z", hair)
            + path("M80 89Q88 84 98 90Q108 96 113 89Q112 102 97 101Q86 101 80 94Q74 101 63 101Q48 102 47 89Q52 96 62 90Q72 84 80 89Z", hair, 'stroke="#c9c0b0" stroke-width="1"')
            + circle(93.6, 77, 10.4, "#fff", f'fill-opacity=".2" stroke="{GOLD_DARK}" stroke-width="2.6"') + line("M103 82Q110 104 104 122", GOLD_DARK, 1.4)
            + path("M54 54L51 10Q80 3 109 10L106 54Q80 47 54 54Z", "#343a4c") + path("M54 54L53 40Q80 33 107 40L106 54Q80 47 54 54Z", "#b3202f")
            + path("M34 58Q80 36 126 58Q128 65 118 64Q80 50 42 64Q32 65 34 58Z", "#232736") + line("M60 14L61 36", "#6b748c", 3, 'opacity=".7"'))


def fox():
    fur, dark = "#ea7a32", "#b8501c"
    return (ground("#b9dfc2", "#3c8463") + path("M34 10Q30 46 44 66L78 42Q60 18 34 10ZM126 10Q130 46 116 66L82 42Q100 18 126 10Z", dark)
            + path("M40 22Q40 44 48 56L66 42Q56 28 40 22ZM120 22Q120 44 112 56L94 42Q104 28 120 22Z", "#ffd9b4") + path("M24 166Q30 128 80 124Q130 128 136 166Z", fur) + path("M52 128Q80 148 108 128L96 166H64Z", "#fff4e4")
            + path("M80 34C50 34 38 54 36 74Q26 88 22 94Q46 106 66 118Q80 128 94 118Q114 106 138 94Q134 88 124 74C122 54 110 34 80 34Z", fur)
            + path("M22 94Q46 106 66 118Q80 128 94 118Q114 106 138 94Q112 72 92 88Q84 94 80 82Q76 94 68 88Q48 72 22 94Z", "#fff4e4")
            + "".join(f'<ellipse cx="{x}" cy="74" rx="5.4" ry="6.6" fill="{DARK}"/>' + circle(x + 1.8, 71.4, 2, "#fff") for x in (60, 100))
            + path("M72 99Q80 95 88 99Q86 107 80 108Q74 107 72 99Z", DARK) + line("M80 108V112M80 112Q75 117 70 113M80 112Q85 117 90 113", DARK, 2.2)
            + path("M52 130Q80 148 108 130L112 140Q80 158 48 140Z", "#2f6fb5") + path("M92 146L108 166H90L84 150Z", "#245a94"))


def cat():
    fur, dark = "#8b8fa0", "#666a7c"
    stripes = path("M74 34L80 56L86 34ZM58 38L66 55L70 36ZM102 38L94 55L90 36ZM30 78L48 82L31 87ZM130 78L112 82L129 87Z", dark)
    return (ground("#f9d5df", "#c8668a") + path("M36 14Q32 42 40 64L72 40Q56 22 36 14ZM124 14Q128 42 120 64L88 40Q104 22 124 14Z", fur) + path("M43 26Q42 42 46 53L61 42Q53 32 43 26ZM117 26Q118 42 114 53L99 42Q107 32 117 26Z", "#f4b3b8")
            + path("M26 166Q34 126 80 122Q126 126 134 166Z", fur) + path("M60 128Q80 140 100 128L94 166H66Z", "#f3f0ee") + path("M80 32C44 32 30 58 30 82C30 108 54 122 80 122S130 108 130 82C130 58 116 32 80 32Z", fur) + stripes
            + f'<ellipse cx="69" cy="100" rx="16" ry="13" fill="#f3f0ee"/><ellipse cx="91" cy="100" rx="16" ry="13" fill="#f3f0ee"/>'
            + "".join(f'<ellipse cx="{x}" cy="77" rx="10" ry="10.6" fill="#b9dc6a" stroke="{DARK}" stroke-width="2"/><ellipse cx="{x}" cy="77" rx="4" ry="8.4" fill="{DARK}"/>' + circle(x + 2.6, 73, 2.2, "#fff") for x in (57, 103))
            + path("M74 92H86L80 99Z", "#e0707c", 'stroke="#e0707c" stroke-width="2" stroke-linejoin="round"') + line("M80 99V103M80 103Q75 109 69 105M80 103Q85 109 91 105", DARK, 2.2)
            + line("M50 98L28 94M50 103L29 106M110 98L132 94M110 103L131 106", "#fff", 1.6, 'opacity=".85"') + path("M80 130L58 121V143ZM80 130L102 121V143Z", "#7b3fa0", 'stroke="#7b3fa0" stroke-width="3" stroke-linejoin="round"') + circle(80, 132, 5.4, "#54296f"))


def panda():
    ink = "#2b2c35"
    return (ground("#ffe7a8", "#e2a93c") + circle(40, 36, 17, ink) + circle(120, 36, 17, ink) + path("M24 166Q30 126 80 122Q130 126 136 166Z", ink) + path("M80 28C42 28 28 54 28 80C28 108 52 124 80 124S132 108 132 80C132 54 118 28 80 28Z", "#fffaf2")
            + path("M96 31C118 38 132 56 132 80C132 108 108 124 80 124C108 110 116 70 96 31Z", "#7a5a3c", 'opacity=".1"')
            + f'<ellipse cx="57" cy="76" rx="13" ry="16" fill="{ink}" transform="rotate(28 57 76)"/><ellipse cx="103" cy="76" rx="13" ry="16" fill="{ink}" transform="rotate(-28 103 76)"/>'
            + "".join(circle(x, 75, 6, "#fff") + circle(x, 75.6, 4.2, ink) + circle(x + 1.5, 73.6, 1.5, "#fff") for x in (59, 101))
            + f'<ellipse cx="80" cy="92" rx="8" ry="5.6" fill="{ink}"/>' + line("M80 96V101M80 101Q74 107 68 102M80 101Q86 107 92 102", ink, 2.6) + circle(46, 98, 7, "#f08a7a", 'opacity=".4"') + circle(114, 98, 7, "#f08a7a", 'opacity=".4"')
            + line("M118 166L134 112", "#4f9a4c", 6) + path("M130 124Q118 112 122 102Q134 108 130 124ZM133 116Q146 110 148 98Q134 100 133 116Z", "#6cbf5c"))


def mei():  # short bob, headphones
    hair = "#22202c"
    return (ground("#c8d4ff", "#5c6ccc") + path("M80 28C40 26 36 60 40 88Q42 108 52 108H108Q118 108 120 88C124 60 120 26 80 28Z", hair) + neck("#f2c69c") + shoulders("#f2f0ea", "#33415c")
            + path("M54 124Q80 150 106 124L110 138Q80 162 50 138Z", "#ff8a5c") + face("#f8d3ac", lip="#d04c56", brow=hair, smile="open") + lashes()
            + path("M46 92C40 46 58 32 80 33C102 32 120 46 114 92Q106 82 107 64Q80 58 53 64Q54 82 46 92Z", hair) + line("M58 46Q68 38 84 40", "#5a5670", 3)
            + line("M40 74C36 12 124 12 120 74", "#fff6e2", 6) + line("M40 74C36 12 124 12 120 74", "#ff8a5c", 2) + rect(31, 66, 17, 30, 8, "#ff8a5c") + rect(112, 66, 17, 30, 8, "#ff8a5c") + rect(43, 69, 6, 24, 3, "#b34a2c") + rect(111, 69, 6, 24, 3, "#b34a2c"))


def main():
    for index, draw in enumerate((waiting, lena, bruno, ada, arjun, zola, finn, samira, edgar, fox, cat, panda, mei)):
        save(f"headImage/photoimg_{index}", 160, 160, draw())


if __name__ == "__main__":
    main()
