#!/usr/bin/env python3
"""Draws the deck into assets/ui_atlas/cards.

Cards overlap in a hand, so everything that tells a card is in its left 50 pixels, and the court
portraits make room for it with a notched frame. Every face reads the same upside down.
"""
import math

from kit import *

W, H = 150, 216
MARGIN = 3  # above and below what is drawn on 150 x 210
PAPER = gradient("p", [(0, "#fffdf6"), (1, "#f8eed9")], 0, 0, 0.3, 1)


def frame(x, y):
    """The edge of a portrait that leaves the upper left corner free up to x, y, and the lower right one as well."""
    half = f"V{y + 8}Q11 {y} 19 {y}H{x - 9}Q{x} {y} {x} {y - 9}V18Q{x} 9 {x + 9} 9"
    back = f"V{202 - y}Q139 {210 - y} 131 {210 - y}H{159 - x}Q{150 - x} {210 - y} {150 - x} {219 - y}V192Q{150 - x} 201 {141 - x} 201"
    return f"M{x + 9} 9H130Q139 9 139 18{back}H20Q11 201 11 192{half}Z"


FRAME = frame(50, 96)
SHOULDERS = "M-8 22C-22 25-40 30-46 44L-78 80H56V44C46 31 24 25 8 22Q0 30-8 22Z"
FAINT = 'opacity=".6"'
SPLIT = "M0 120L150 90"

COURT = {
    "Spades": dict(main="#27406f", dark="#172747", light="#9db8de", accent="#e9b949", ground="#dfe6f0",
                   hair="#2a2320", skin="#eebf98", lip="#a8433f"),
    "Hearts": dict(main="#b3202f", dark="#71121f", light="#f2a398", accent="#f0bf50", ground="#f8e0d4",
                   hair="#8a4a22", skin="#f6cfae", lip="#b8332f"),
    "Diamonds": dict(main="#d2691e", dark="#86380f", light="#ffd08a", accent="#1f8a84", ground="#fbe8c8",
                     hair="#d9a441", skin="#f3c6a0", lip="#b8432f"),
    "Clubs": dict(main="#1f6b4a", dark="#0f3d2b", light="#a5d3a4", accent="#e5b64a", ground="#e0ebd8",
                  hair="#1f1a1c", skin="#b97b50", lip="#8a3430"),
}


def base(extra=""):
    # The clear rim makes smooth edges of cards that lie askew.
    return (f"<defs>{PAPER}{extra}</defs>"
            + rect(1.8, 1.8 - MARGIN, W - 3.6, H - 3.6, 10.8, "url(#p)", 'stroke="#a8946c" stroke-width="1.2"'))


def corner(name, rank):
    color = SUIT_COLOR[name]
    if rank == "10":
        glyph = text_path(rank, 25.5, 43, 51, "lato", stretch=.74, track=-2.2)
    else:
        glyph = text_path(rank, 25.5, 43, 53, "lato", stretch=.88 if rank in "AQK" else 1)
    return path(glyph, color) + suit(name, 25.5, 69, 35)


def both_ways(body, ident="h"):
    return f'<g id="{ident}">{body}</g><use xlink:href="#{ident}" transform="rotate(180 75 105)"/>'


def pips(name, rank):
    left, mid, right = 61, 75, 89
    top, low = 34, 105
    half = {  # upper half and middle; the rest is its mirror image
        2: [(mid, top)], 3: [(mid, top)], 4: [(left, top), (right, top)], 5: [(left, top), (right, top)],
        6: [(left, top), (right, top)], 7: [(left, top), (right, top)], 8: [(left, top), (right, top), (mid, 69.5)],
        9: [(left, top), (right, top), (left, 81.5), (right, 81.5)],
        10: [(left, top), (right, top), (left, 81.5), (right, 81.5), (mid, 57.5)],
    }[rank]
    middle = {3: [(mid, low)], 5: [(mid, low)], 6: [(left, low), (right, low)], 7: [(left, low), (right, low)],
              8: [(left, low), (right, low)], 9: [(mid, low)]}.get(rank, [])
    if rank == 7:
        middle = middle + [(mid, 69.5)]
    size = 24 if rank < 9 else 21
    return half, "".join(suit(name, x, y, size) for x, y in middle), size


def number_card(name, rank):
    half, middle, size = pips(name, rank)
    body = corner(name, str(rank)) + "".join(suit(name, x, y, size) for x, y in half)
    return base() + both_ways(body) + middle


def ace(name):
    c = COURT[name]
    rays = "".join(f"M75 105L{num(75 + 57 * math.cos(a - .028))} {num(105 + 57 * math.sin(a - .028))}"
                   f"L{num(75 + 57 * math.cos(a + .028))} {num(105 + 57 * math.sin(a + .028))}Z"
                   for a in (math.tau * i / 48 for i in range(48)))
    dots = "".join(circle(75 + 48 * math.cos(a), 105 + 48 * math.sin(a), 1.5 if i % 4 else 2.6, c["accent"])
                   for i, a in enumerate(math.tau * i / 32 for i in range(32)))
    body = (circle(75, 105, 43, c["ground"]) + f'<g opacity=".5">{path(rays, c["ground"])}</g>'
            + circle(75, 105, 43, "none", f'stroke="{c["accent"]}" stroke-width="1.4"') + dots
            + suit(name, 75, 105, 66)
            + suit(name, 75, 105, 51, "none", extra=f' stroke="{c["accent"]}" stroke-width="2.6"')
            + suit(name, 75, 105, 20, c["accent"]))
    return base() + f'<g transform="translate(75 105) scale(.84) translate(-75 -105)">{body}</g>' + both_ways(corner(name, "A"))


# --- portraits; (0, 0) is the middle of the face ------------------------------------------------

def face(c, mood):
    skin, dark = c["skin"], "#3a2320"
    out = path("M-6 12L-7 26Q0 32 7 26L6 12Z", skin) + path("M-6 15Q0 23 6 15L6.6 21Q0 26-6.6 21Z", "#5a2a1a", 'opacity=".28"')
    out += path("M-14-7C-14-21 14-21 14-7C14 7 7 18 0 18C-7 18-14 7-14-7Z", skin)
    out += path("M1-17C9-17 14-15 14-7C14 7 7 18 0 18C3 12 4 6 1.5 4Z", "#7a3418", 'opacity=".17"')
    out += circle(-8.6, 5, 3, c["lip"], 'opacity=".16"') + circle(8.6, 5, 3, c["lip"], 'opacity=".16"')
    for side in (-1, 1):
        if mood == "calm":  # lowered lids with lashes
            out += path(f"M{side * 2.9}-1Q{side * 6.3}-4.2 {side * 10}-1.6Q{side * 6.4} 1.9 {side * 2.9}-1Z", "#fff")
            out += circle(side * 6.3, -1, 1.75, dark)
            out += line(f"M{side * 2.7}-1Q{side * 6.3}-4.6 {side * 10.8}-2.6", dark, 1.25)
        else:
            out += path(f"M{side * 3}-1.4Q{side * 6.2}-4 {side * 9.6}-1.2Q{side * 6.2} 1 {side * 3}-1.4Z", "#fff")
            out += circle(side * 6.2, -1.5, 1.6, dark)
            out += line(f"M{side * 2.8}-1.6Q{side * 6.2}-4.3 {side * 9.9}-1.4", dark, 1.05)
    brow = 1.1 if mood == "calm" else 1.8
    out += line("M-10.6-6Q-6-9-2.4-6", c["brow"], brow)
    out += line("M10.6-6Q6-9 2.4-6Q1.2-4 1.4 1L2.6 5Q1 6.6-1.4 5.6", c["brow"], .9)
    out += line("M10.6-6Q6-9 2.4-6", c["brow"], brow)
    out += path("M-4 10.4Q-1.8 8.8 0 9.8Q1.8 8.8 4 10.4Q0 14-4 10.4Z", c["lip"])
    return out


def robe(c, kind):
    """Shoulders down to below the split line."""
    out = path(SHOULDERS, c["main"])
    out += path("M10 23C24 26 46 31 56 44V80H6Z", c["dark"], 'opacity=".35"')
    gold = c["accent"]
    if kind == "K":  # broad ermine collar and a chain
        out += path("M-9 20C-24 24-34 30-37 40Q-14 37-4 58L0 62L4 58Q14 37 40 40C36 30 24 24 9 20Q0 31-9 20Z", "#fffaf0")
        for x, y in ((-27, 33), (-17, 29), (-12, 38), (-4, 45), (18, 29), (28, 33), (12, 38), (5, 49), (-20, 36.5), (21, 36.5)):
            out += path(f"M{x}-0".replace("-0", f" {y - 2}") + f"l1.5 4h-3Z", INK)
        out += line("M-37 40Q-14 37-4 58M40 40Q14 37 4 58", gold, 1.8)
    elif kind == "Q":  # open neckline and a necklace
        out += path("M-9 21Q-16 24-20 27Q-12 44 0 47Q12 44 20 27Q16 24 9 21Q0 29-9 21Z", c["skin"])
        out += path("M2 26Q8 25 9 21Q16 24 20 27Q12 44 0 47Q5 36 2 26Z", "#7a3418", 'opacity=".13"')
        out += line("M-20.5 27Q-12 45 0 48Q12 45 20.5 27", gold, 2.6)
        out += "".join(circle(x, y, 1.5, "#fffaf0", f'stroke="{c["dark"]}" stroke-width=".4"')
                       for x, y in ((-10.6, 27.5), (-7.6, 31), (-4, 33.4), (4, 33.4), (7.6, 31), (10.6, 27.5)))
        out += path("M0 31.5L3 35.5L0 41L-3 35.5Z", c["main"], f'stroke="{gold}" stroke-width="1"')
    else:  # jack: striped doublet, high collar
        stripes = ""
        for x in (-38, -28, -18, 18, 28, 38):
            stripes += path(f"M{x - 2.4} 26L{x * 1.25 - 3} 80H{x * 1.25 + 3}L{x + 2.4} 26Z", c["light"], 'opacity=".75"')
        out += f'<clipPath id="r"><path d="{SHOULDERS}"/></clipPath><g clip-path="url(#r)">{stripes}</g>'
        out += path(SHOULDERS, "none",
                    f'stroke="{c["dark"]}" stroke-width="1"')
        out += path("M-10 18Q-17 23-15 31L0 38L15 31Q17 23 10 18Q0 30-10 18Z", "#fffaf0")
        out += path("M0 38L15 31Q17 23 10 18Q6 24 1 25Z", c["dark"], 'opacity=".18"')
        out += line("M0 39V70", gold, 2) + circle(0, 44, 2.2, gold) + circle(0, 52, 2.2, gold)
    return out


def crown(c, form):
    gold, jewel = "#f0bf50", c["main"]
    shade = '<path d="M2-13L17-14L19-30L2-26Z" fill="#8a4a10" opacity=".2"/>'
    if form == 0:  # three tall points
        body = path("M-15.5-12L-19-29L-9-21.5L0-34L9-21.5L19-29L15.5-12Q0-17-15.5-12Z", gold)
        tips = [(-19, -29), (0, -34), (19, -29)]
    elif form == 1:  # closed arches
        body = path("M-15.5-12L-18-22C-17-33-5-33 0-27C5-33 17-33 18-22L15.5-12Q0-17-15.5-12Z", gold)
        body += path("M-12-18C-12-28-4-28-2.4-20ZM12-18C12-28 4-28 2.4-20Z", jewel)
        tips = [(0, -31)]
    elif form == 2:  # battlement with five teeth
        body = path("M-15.5-12L-18-28H-12L-11-22H-7L-6-31H6L7-22H11L12-28H18L15.5-12Q0-17-15.5-12Z", gold)
        tips = [(-15, -29), (0, -32), (15, -29)]
    else:  # leaves
        body = path("M-15.5-12C-22-18-20-26-17-30C-14-27-12-23-11-19C-11-26-7-32 0-35C7-32 11-26 11-19"
                    "C12-23 14-27 17-30C20-26 22-18 15.5-12Q0-17-15.5-12Z", gold)
        body += path("M0-31L4-24L0-18L-4-24Z", jewel)
        tips = []
    band = path("M-16-14.6Q0-19.6 16-14.6L15.6-9.6Q0-14.4-15.6-9.6Z", jewel, f'stroke="{gold}" stroke-width="1.1"')
    return (body + shade + band + "".join(circle(x, -13.9 + abs(x) * .12, 1.3, "#fffaf0") for x in (-10, -5, 0, 5, 10))
            + "".join(circle(x, y, 2.1, "#fffaf0", f'stroke="{gold}" stroke-width=".9"') for x, y in tips))


def king(name, c):
    hair = c["hair"]
    back = path("M-15-12C-21-2-21 14-18 24Q-13 28-9 24L-10-8ZM15-12C21-2 21 14 18 24Q13 28 9 24L10-8Z", hair)
    beard = {
        "Spades": "M-14.2-4C-15 12-10 24 0 34C10 24 15 12 14.2-4Q12 6 6 7Q0 4-6 7Q-12 6-14.2-4Z",
        "Hearts": "M-14.2-4C-18 8-16 20-10 25Q-5 30 0 27Q5 30 10 25C16 20 18 8 14.2-4Q12 6 6 7Q0 4-6 7Q-12 6-14.2-4Z",
        "Diamonds": "M-14.2-4C-16 10-13 22-7 33Q-2 30 0 22Q2 30 7 33C13 22 16 10 14.2-4Q12 6 6 7Q0 4-6 7Q-12 6-14.2-4Z",
        "Clubs": "M-14.2-4C-15.5 8-14 18-11 27H11C14 18 15.5 8 14.2-4Q12 6 6 7Q0 4-6 7Q-12 6-14.2-4Z",
    }[name]
    front = path(beard, hair) + line("M-8 16Q-6 22-3 26M8 16Q6 22 3 26M0 17V27", c["sheen"], 1)
    front += path("M-3.8 11.2Q0 9.8 3.8 11.2Q0 14.4-3.8 11.2Z", c["lip"])
    front += path("M0 6.4Q5 5 10.6 10.6Q5 11.8 0 9Q-5 11.8-10.6 10.6Q-5 5 0 6.4Z", c["sheen"])
    return back, face(c, "stern") + front + crown(c, {"Spades": 0, "Hearts": 1, "Diamonds": 3, "Clubs": 2}[name])


def queen(name, c):
    hair = c["hair"]
    back = {
        "Spades": "M0-22C-20-22-22-6-20 8C-19 22-24 30-22 42Q-14 44-10 36L-8 0H8L10 36Q14 44 22 42C24 30 19 22 20 8C22-6 20-22 0-22Z",
        "Hearts": "M0-22C-20-24-24-8-21 0C-27 6-24 14-22 17C-28 24-24 33-18 35Q-10 34-9 24L-8 0H8L9 24Q10 34 18 35C24 33 28 24 22 17C24 14 27 6 21 0C24-8 20-24 0-22Z",
        "Diamonds": "M0-22C-18-22-20-8-19 2Q-19 14-14 18L-8 0H8L14 18Q19 14 19 2C20-8 18-22 0-22Z",
        "Clubs": "M0-27C-12-30-22-24-24-14C-30-8-28 2-25 6C-26 14-20 20-14 18L-8 0H8L14 18C20 20 26 14 25 6C28 2 30-8 24-14C22-24 12-30 0-27Z",
    }[name]
    behind = path(back, hair)
    if name == "Diamonds":  # two braids over the shoulders
        for side in (-1, 1):
            behind += "".join(f'<ellipse cx="{side * (17 + i * .9):.1f}" cy="{16 + i * 7}" rx="4.4" ry="4.6" fill="{hair}"'
                              f' stroke="{c["sheen"]}" stroke-width=".9"/>' for i in range(5))
    fringe = {
        "Spades": "M-15 0C-16-17-8-20 0-19C8-20 16-17 15 0Q13-10 0-14Q-13-10-15 0Z",
        "Hearts": "M-15 2C-17-17-8-20 0-19C10-20 17-15 15 2Q13-8 4-14Q-8-10-15 2Z",
        "Diamonds": "M-14.6-1C-16-17-8-20 0-19C8-20 16-17 14.6-1Q10-12 0-15Q-10-12-14.6-1Z",
        "Clubs": "M-15-2C-17-17-8-20 0-19C8-20 17-17 15-2Q12-9 6-10Q0-14-6-10Q-12-9-15-2Z",
    }[name]
    front = path(fringe, hair) + line("M-17 4Q-19 14-18 24M17 4Q19 14 18 24", c["sheen"], 1)
    front += "".join(circle(s * 14.4, 9, 1.6, "#f0bf50") + circle(s * 14.4, 12.4, 1.9, c["main"]) for s in (-1, 1))
    gold = "#f0bf50"
    tiara = {
        "Spades": "M-14-14Q0-20 14-14L16-22L9-20L7-28L3-22L0-33L-3-22L-7-28L-9-20L-16-22Z",
        "Hearts": "M-14-14Q0-20 14-14L17-25Q12-26 10-20Q9-30 0-33Q-9-30-10-20Q-12-26-17-25Z",
        "Diamonds": "M-14-14Q0-20 14-14L13-23L7-20L0-34L-7-20L-13-23Z",
        "Clubs": "M-14-14Q0-20 14-14L18-26L10-21L6-31L0-23L-6-31L-10-21L-18-26Z",
    }[name]
    front += path(tiara, gold) + line("M-14-14Q0-20 14-14", c["main"], 3) + line("M-14-14Q0-20 14-14", gold, 1)
    front += suit(name, 0, -23.5, 8.5, c["main"])
    return behind, face(c, "calm") + front


def jack(name, c):
    hair = c["hair"]
    curl = "M0-20C-19-21-20-6-19 4Q-22 14-17 19Q-11 20-9 12L-8 0H8L9 12Q11 20 17 19Q22 14 19 4C20-6 19-21 0-20Z"
    fringe = {
        "Spades": "M-15 2C-16-16 16-16 15 2Q13-7 8-9Q-8-7-15 2Z", "Hearts": "M-15 2C-16-16 16-16 15 2Q10-8 0-8Q-10-8-15 2Z",
        "Diamonds": "M-15 2C-16-16 16-16 15 2Q10-10 4-9Q-6-4-15 2Z", "Clubs": "M-15 0C-16-16 16-16 15 0Q12-8 6-9Q0-11-6-9Q-12-8-15 0Z",
    }[name]
    feather = path("M12-13C13-25 22-35 39-37C38-27 30-17 12-13Z", c["light"], f'stroke="{c["dark"]}" stroke-width=".7"') + line("M13-14C20-24 27-31 36-35", c["dark"], .9)
    hat = {
        "Spades": path("M-19-10C-22-24-8-33 6-31C20-30 22-18 18-10Q0-18-19-10Z", c["main"]),
        "Hearts": path("M-18-10C-28-14-24-28-8-30C8-33 24-26 22-17Q21-11 18-10Q0-18-18-10Z", c["main"]),
        "Diamonds": path("M-17-11L-12-32H13L17-11Q0-17-17-11Z", c["main"]),
        "Clubs": path("M-17-11C-18-24-9-35 3-34C8-34 5-28 12-25Q18-20 17-11Q0-18-17-11Z", c["main"]),
    }[name]
    hat += path("M3-15L18-10Q21-18 15-26Q8-22 3-15Z", c["dark"], 'opacity=".35"')
    brim = line("M-18.5-9.6Q0-18 18.5-9.6", c["light"], 4.6) + line("M-18.5-9.6Q0-18 18.5-9.6", c["dark"], .9)
    return path(curl, hair), face(c, "calm" if name in ("Hearts", "Clubs") else "stern") + path(fringe, hair) + feather + hat + brim + \
        suit(name, -8, -21.5, 9.5, c["light"])


def held(name, rank, c):
    """What the figure holds, at the right edge of its half."""
    gold, x = "#f0bf50", 38
    if rank == "K":
        if name in ("Spades", "Clubs"):  # sword
            return (path(f"M{x - 2.4} 60V-22L{x}-31L{x + 2.4}-22V60Z", "#dfe7ee", 'stroke="#6a7686" stroke-width=".7"')
                    + line(f"M{x}-24V20", "#8a97a8", .8) + line(f"M{x - 8} 24Q{x} 20 {x + 8} 24", gold, 3.6)
                    + path(f"M{x - 2} 25H{x + 2}V60H{x - 2}Z", c["dark"]))
        return (line(f"M{x}-12V60", gold, 3.2) + suit(name, x, -20, 15, c["main"], extra=f' stroke="{gold}" stroke-width="9"')
                + circle(x, -9, 2.6, gold))
    if rank == "Q":  # a flower of its own for each
        stem = line(f"M{x - 1} 0Q{x + 2} 24 {x - 6} 50", "#3b7a4a", 1.8) + path(f"M{x} 18Q{x + 9} 8 {x + 9} 18Q{x + 5} 22 {x} 18Z", "#3b7a4a")
        count, petal = {"Spades": (6, "#fffaf0"), "Hearts": (5, c["main"]), "Diamonds": (8, c["main"]), "Clubs": (5, "#f6d36b")}[name]
        bloom = "".join(f'<ellipse cx="{x - 1}" cy="-11.4" rx="{num(13 / count + 1)}" ry="5.4" fill="{petal}" stroke="{c["dark"]}"'
                        f' stroke-width=".6" transform="rotate({num(360 / count * i)} {x - 1} -5)"/>' for i in range(count))
        return stem + bloom + circle(x - 1, -5, 3, gold, f'stroke="{c["dark"]}" stroke-width=".6"')
    return (line(f"M{x}-2V60", WOOD_LIGHT, 2.8)  # halberd
            + path(f"M{x}-25L{x + 3.4}-10L{x}-2L{x - 3.4}-10Z", "#dfe7ee", 'stroke="#6a7686" stroke-width=".7"')
            + path(f"M{x - 2}-5Q{x - 10}-9 {x - 9} 4Q{x - 5} 1 {x - 2} 2Z", gold) + line(f"M{x - 4} 4H{x + 4}", c["main"], 3))


def court(name, rank):
    c = dict(COURT[name])
    if rank == "J":
        c["hair"] = {"Spades": "#6b4226", "Hearts": "#d39a3c", "Diamonds": "#7a3a1c", "Clubs": "#2a1c18"}[name]
    if rank == "K" and name == "Hearts":
        c["hair"] = "#e9e2d4"
    c["brow"] = "#8b8072" if c["hair"] == "#e9e2d4" else "#4a2c1c" if c["hair"] > "#8" else "#2a1a16"
    c["sheen"] = {"#2a2320": "#5c5048", "#8a4a22": "#b87440", "#d9a441": "#f2cd7c", "#1f1a1c": "#544a50", "#6b4226": "#956640",
                  "#d39a3c": "#f0c878", "#7a3a1c": "#a8623a", "#2a1c18": "#5c463e", "#e9e2d4": "#c4b8a2"}[c["hair"]]
    behind, front = {"K": king, "Q": queen, "J": jack}[rank](name, c)
    rays = "".join(f"M95 58L{num(95 + 120 * math.cos(a - .06))} {num(58 + 120 * math.sin(a - .06))}"
                   f"L{num(95 + 120 * math.cos(a + .06))} {num(58 + 120 * math.sin(a + .06))}Z"
                   for a in (math.pi + math.tau * i / 26 for i in range(14)))
    ground = path(rays, "#fff", 'opacity=".55"') + circle(95, 47, 31, "#fff", 'opacity=".6"')
    ground += circle(95, 47, 31, "none", f'stroke="{c["accent"]}" stroke-width="1" opacity=".7"')
    figure = (f'<g clip-path="url(#u)">{rect(0, 0, 150, 125, 0, c["ground"])}{ground}'
              f'<g transform="translate(95 48)">{behind}{robe(c, rank)}{held(name, rank, c)}{front}</g></g>')
    defs = (f'<clipPath id="f"><path d="{FRAME}"/></clipPath><clipPath id="u"><path d="M0 0H150V90L0 120Z"/></clipPath>')
    sash = (line(SPLIT, c["dark"], 8.4) + line(SPLIT, "#f0bf50", 6.2) + line(SPLIT, c["main"], 3.6)
            + "".join(circle(x, 120 - x / 5, 1.1, "#ffe9ae") for x in range(5, 150, 10)))
    return (base(defs) + f'<g clip-path="url(#f)">{both_ways(figure, "g")}{sash}</g>'
            + path(FRAME, "none", f'stroke="{c["dark"]}" stroke-width="1.6"') + both_ways(corner(name, rank)))


JESTER = dict(COURT["Hearts"], main="#7b3fa0", dark="#42205c", light="#e3c4f2", accent="#f0b93a", ground="#efe2f5",
              brow="#4a2c1c", sheen="#b87440", hair="#b5602a")


def jester():
    """Three bells and a ruff in the colours of all four courts."""
    c = JESTER
    hat = (path("M-16-10C-20-22-30-26-40-17C-38-34-14-40 0-22Q-2-16 0-13Z", RED)
           + path("M16-10C20-22 30-26 38-15C38-34 14-40 0-22Q-2-16 0-13Z", "#1f6b4a")
           + path("M-9-13C-13-24-8-33 2-38C4-30 12-24 9-13Q0-17-9-13Z", GOLD)
           + "".join(circle(x, y, 3.4, GOLD_LIGHT, f'stroke="{GOLD_DARK}" stroke-width="1"') for x, y in ((-40, -15), (38, -13), (2, -38)))
           + line("M-16-9.6Q0-17 16-9.6", "#fffaf0", 4.4) + line("M-16-9.6Q0-17 16-9.6", c["main"], 1))
    ruff = "".join(path(f"M0 18L{num(34 * math.cos(a - .2))} {num(22 + 20 * math.sin(a - .2))}L{num(39 * math.cos(a))}"
                        f" {num(22 + 25 * math.sin(a))}L{num(34 * math.cos(a + .2))} {num(22 + 20 * math.sin(a + .2))}Z", color)
                   for a, color in zip((math.pi * (i + .5) / 8 for i in range(8)), (RED, GOLD, "#1f6b4a", "#27406f") * 2))
    body = path("M-40 26H40L56 80H-56Z", c["main"]) + path("M0 26H40L56 80H0Z", c["dark"], 'opacity=".45"')
    smile = path("M-6 8.6Q0 11 6 8.6Q3.4 15 0 15Q-3.4 15-6 8.6Z", "#8a2430") + path("M-4.4 9.6Q0 11.2 4.4 9.6L3.6 11.4Q0 12.4-3.6 11.4Z", "#fff")
    hair = path("M0-18C-19-20-20-2-18 8Q-14 14-9 8H9Q14 14 18 8C20-2 19-20 0-18Z", c["hair"])
    return hair + body + ruff + face(c, "calm") + smile + hat


def joker():
    """The printed joker."""
    c = JESTER
    letters = (path("M21.5 9.5L25 17.6L33.8 18.4L27.2 24.2L29.2 32.8L21.5 28.2L13.8 32.8L15.8 24.2L9.2 18.4L18 17.6Z", GOLD,
                    f'stroke="{GOLD_DARK}" stroke-width="1" transform="translate(-1 -4) scale(1.14)"')
               + "".join(path(text_path(ch, 23.5, 52 + i * 16.6, 20, "lato"), c["main"]) for i, ch in enumerate("JOKER")))
    notch = frame(47, 139)
    figure = (f'<g clip-path="url(#u)">{rect(0, 0, 150, 125, 0, c["ground"])}{circle(94, 50, 34, "#fff", FAINT)}'
              f'<g transform="translate(94 52)">{jester()}</g></g>')
    defs = f'<clipPath id="f"><path d="{notch}"/></clipPath><clipPath id="u"><path d="M0 0H150V90L0 120Z"/></clipPath>'
    sash = line(SPLIT, c["dark"], 8.4) + line(SPLIT, "#f0bf50", 6.2) + line(SPLIT, c["main"], 3.6)
    return (base(defs) + f'<g clip-path="url(#f)">{both_ways(figure, "g")}{sash}</g>'
            + path(notch, "none", f'stroke="{c["dark"]}" stroke-width="1.6"') + both_ways(letters))


def back():
    """Burgundy, so that a turned card stands out on green felt; a lattice around a medallion."""
    wine, deep, gold = "#7d1f30", "#55101f", "#e8bd62"
    cell = 16.25
    lattice = ""
    for x in (75 + (col - 4) * cell for col in range(9)):
        lattice += f"M{num(x)}-5.2Q{num(x)} 0 {num(x + 5.2)} 0Q{num(x)} 0 {num(x)} 5.2Q{num(x)} 0 {num(x - 5.2)} 0Q{num(x)} 0 {num(x)}-5.2Z"
    rows = "".join(f'<use xlink:href="#l" y="{num(105 + (row - 6) * cell)}"/>' for row in range(13))
    diagonals = "".join(f"M{num(75 + k * cell - 110)}-5L{num(75 + k * cell + 110)} 215M{num(75 + k * cell + 110)}-5L{num(75 + k * cell - 110)} 215"
                        for k in [i + .5 for i in range(-11, 11)])
    petals = "".join(f'<ellipse cx="75" cy="75" rx="6.4" ry="13" transform="rotate({i * 30} 75 105)"/>' for i in range(12))
    dots = "".join(circle(75 + 38 * math.cos(a), 105 + 38 * math.sin(a), 1.5, gold) for a in (math.tau * i / 36 for i in range(36)))
    signs = "".join(suit(s, 75 + dx, 105 + dy, 13.5, gold) for s, dx, dy in
                    (("Spades", 0, -9.4), ("Hearts", 9.6, 0), ("Clubs", 0, 9.4), ("Diamonds", -9.6, 0)))
    defs = radial("b", [(0, "#94283c"), (1, deep)], r=.72) + f'<path id="l" d="{lattice}"/>' + '<clipPath id="c"><rect x="11" y="8" width="128" height="194" rx="5"/></clipPath>'
    return (base(defs) + rect(7, 4, 136, 202, 7, "url(#b)")
            + f'<g clip-path="url(#c)">{line(diagonals, gold, .9, FAINT)}'
            + f'<g fill="{gold}" opacity=".9">{rows}</g></g>'
            + rect(11, 8, 128, 194, 5, "none", f'stroke="{gold}" stroke-width="1.5"')
            + circle(75, 105, 45, deep, f'stroke="{gold}" stroke-width="1.8"') + dots
            + f'<g fill="{wine}" stroke="{gold}" stroke-width="1">{petals}</g>'
            + circle(75, 105, 21, deep, f'stroke="{gold}" stroke-width="1.6"') + signs)


def card(name, body):
    save(name, W, H, f'<g transform="translate(0 {MARGIN})">{body}</g>')


def marks():
    """What the tables lay over, under and beside the cards."""
    star = "M16 5L19.2 12.2L27 13L21.2 18.2L22.9 26L16 21.9L9.1 26L10.8 18.2L5 13L12.8 12.2Z"
    save("cards/wild", 32, 32, f"<defs>{gradient('g', [(0, '#a65cd0'), (1, '#5c2788')])}</defs>" + circle(16, 16, 15, "url(#g)",
         f'stroke="{GOLD}" stroke-width="2"') + path(star, GOLD_LIGHT))
    halo = "".join(rect(i, i, 190 - 2 * i, 250 - 2 * i, 32 - i, "none", f'stroke="#ffc23a" stroke-width="1.3" opacity="{num((i / 20) ** 1.3 * .95)}"')
                   for i in range(1, 20))
    save("cards/glow", 190, 250, halo + rect(19, 19, 152, 212, 13, "none", 'stroke="#ffd45a" stroke-width="4"'), (36, 36, 36, 36))
    soft = "".join(rect(i, i, 64 - 2 * i, 64 - 2 * i, 24 - i, "#041a12", f'opacity="{num(.018 + i * .004)}"') for i in range(0, 14))
    save("cards/shadow", 64, 64, soft, (26, 26, 26, 26))
    save("cards/slot", W, H, rect(2, 2, 146, H - 4, 11, "#041a12", 'fill-opacity=".22" stroke="#d8f0dc" stroke-opacity=".45" stroke-width="2" stroke-dasharray="8 6"'),
         (16, 16, 16, 16))
    save("cards/strip", 40, 14, path("M0 14V11Q0 0 11 0H29Q40 0 40 11V14Q38 8 29 8H11Q2 8 0 14Z", "#fff"), (14, 13, 14, 0))
    save("cards/spot", 32, 32, f"<defs>{radial('g', [(0, '#ffffff'), (.6, '#e6e6e6'), (1, '#a4a4a4')], .38, .3, .75)}</defs>"
         + circle(16, 16, 14, "url(#g)", 'stroke="#4a4a4a" stroke-width="1.8"') + '<ellipse cx="12.5" cy="9.5" rx="5" ry="2.8" fill="#fff" opacity=".8"/>')
    save("cards/bar", 56, 50, rect(1, 3, 54, 46, 14, "#04150e", 'opacity=".5"') + rect(1, 1, 54, 45, 14, "#fff") + rect(3, 3, 50, 41, 12, "none", 'stroke="#04150e" stroke-width="1.4" opacity=".2"'),
         (18, 18, 18, 20))
    save("cards/veil", 32, 32, rect(0, 0, 32, 32, 12, "#0b1512", 'fill-opacity=".45"'), (13, 13, 13, 13))


def main():
    for name in SUITS:
        for rank in range(1, 15):
            if rank in (1, 14):
                body = ace(name)
            elif rank > 10:
                body = court(name, {11: "J", 12: "Q", 13: "K"}[rank])
            else:
                body = number_card(name, rank)
            card(f"cards/{name}{rank}", body)
    card("cards/Jokers0", joker())
    card("cards/back", back())
    marks()


if __name__ == "__main__":
    main()
