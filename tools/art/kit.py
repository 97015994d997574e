"""Shared brushes of the art scripts: palette, suits, lettering as outlines, small SVG files.

Needs python3 with fonttools and pillow, rsvg-convert, and the Lato and Noto fonts. Only who changes the art runs this:
the drawings themselves are committed.
"""
import os
import re
import subprocess
from functools import lru_cache

from fontTools.pens.svgPathPen import SVGPathPen
from fontTools.pens.transformPen import TransformPen
from fontTools.ttLib import TTFont

ROOT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "assets", "ui_atlas")

# The palette of the room; assets/ui_atlas/README.md explains it.
FELT, FELT_LIGHT, FELT_DARK = "#14563f", "#1f7355", "#0a3527"
WOOD, WOOD_LIGHT, WOOD_DARK = "#4a2a1b", "#7a4a2c", "#24130c"
CREAM, CREAM_SHADE, CREAM_LINE = "#fdf7e8", "#f0e3c6", "#cdb68a"
GOLD, GOLD_LIGHT, GOLD_DARK = "#f0b93a", "#ffe49a", "#a8701c"
INK, RED = "#1d2433", "#c4202e"
GREEN, GREEN_LIGHT, GREEN_DARK = "#2f9a5f", "#6fd08f", "#17603a"
DANGER, DANGER_LIGHT, DANGER_DARK = "#c23b32", "#ec7b66", "#7c1d1c"

FONTS = {"lato": "Lato Black", "serif": "Noto Serif Display:bold"}

SUITS = {
    "Hearts": "M0 46C-7 33-45 9-45-17C-45-33-34-43-21-43C-11-43-3-37 0-27C3-37 11-43 21-43C34-43 45-33 45-17C45 9 7 33 0 46Z",
    "Diamonds": "M0-50Q15-21 38 0Q15 21 0 50Q-15 21-38 0Q-15-21 0-50Z",
    "Spades": "M0-48C7-34 44-12 44 13C44 27 34 35 23 35C14 35 8 31 4 25C5 36 9 43 16 48L-16 48C-9 43-5 36-4 25"
              "C-8 31-14 35-23 35C-34 35-44 27-44 13C-44-12-7-34 0-48Z",
    "Clubs": "M0-47C13-47 22-37 22-26C22-18 18-13 13-9C17-11 21-12 25-12C37-12 46-3 46 9C46 21 37 31 25 31C15 31 8 26 4 18"
             "C4 32 8 42 16 48L-16 48C-8 42-4 32-4 18C-8 26-15 31-25 31C-37 31-46 21-46 9C-46-3-37-12-25-12"
             "C-21-12-17-11-13-9C-18-13-22-18-22-26C-22-37-13-47 0-47Z",
}
SUIT_COLOR = {"Hearts": RED, "Diamonds": RED, "Spades": INK, "Clubs": INK}


def num(value):
    text = f"{value:.2f}".rstrip("0").rstrip(".")
    return "0" if text in ("-0", "") else text


@lru_cache(None)
def font(name):
    file = subprocess.run(["fc-match", "-f", "%{file}", FONTS[name]], capture_output=True, text=True, check=True).stdout
    face = TTFont(file)
    return face, face.getGlyphSet(), face.getBestCmap(), face["head"].unitsPerEm


def text_path(text, x, y, size, name="lato", anchor="middle", stretch=1.0, track=0.0):
    """Outline of a text as path data; `y` is the base line."""
    face, glyphs, cmap, em = font(name)
    scale = size / em
    advance = [glyphs[cmap[ord(c)]].width * scale * stretch + track for c in text]
    width = sum(advance) - track
    left = x - {"start": 0, "middle": width / 2, "end": width}[anchor]
    pen = SVGPathPen(glyphs, ntos=num)
    for c, step in zip(text, advance):
        glyphs[cmap[ord(c)]].draw(TransformPen(pen, (scale * stretch, 0, 0, -scale, left, y)))
        left += step
    return pen.getCommands()


def suit(name, x, y, size, fill=None, turn=0, extra=""):
    """One suit sign; `size` is its height."""
    rotate = f" rotate({turn})" if turn else ""
    return (f'<path d="{SUITS[name]}" transform="translate({num(x)} {num(y)}){rotate} scale({num(size / 100)})"'
            f' fill="{fill or SUIT_COLOR[name]}"{extra}/>')


def gradient(name, stops, x1=0, y1=0, x2=0, y2=1):
    body = "".join(
        f'<stop offset="{num(at)}" stop-color="{color[0] if isinstance(color, tuple) else color}"'
        + (f' stop-opacity="{num(color[1])}"' if isinstance(color, tuple) else "") + "/>" for at, color in stops)
    return f'<linearGradient id="{name}" x1="{x1}" y1="{y1}" x2="{x2}" y2="{y2}">{body}</linearGradient>'


def radial(name, stops, cx=.5, cy=.5, r=.5):
    body = "".join(
        f'<stop offset="{num(at)}" stop-color="{color[0] if isinstance(color, tuple) else color}"'
        + (f' stop-opacity="{num(color[1])}"' if isinstance(color, tuple) else "") + "/>" for at, color in stops)
    return f'<radialGradient id="{name}" cx="{cx}" cy="{cy}" r="{r}">{body}</radialGradient>'


def rect(x, y, w, h, r, fill, extra=""):
    return f'<rect x="{num(x)}" y="{num(y)}" width="{num(w)}" height="{num(h)}" rx="{num(r)}" fill="{fill}" {extra}/>'


def circle(x, y, r, fill, extra=""):
    return f'<circle cx="{num(x)}" cy="{num(y)}" r="{num(r)}" fill="{fill}" {extra}/>'


def path(d, fill="none", extra=""):
    return f'<path d="{d}" fill="{fill}" {extra}/>'


def line(d, color, width, extra=""):
    return (f'<path d="{d}" fill="none" stroke="{color}" stroke-width="{num(width)}" stroke-linecap="round"'
            f' stroke-linejoin="round" {extra}/>')


def save(name, width, height, body, border=None, scale=None):
    """Writes assets/ui_atlas/<name>.svg; `border` is left, top, right, bottom of a nine-slice, `scale` page pixels in a
    design pixel: soft grounds need fewer than the rest."""
    slices = f' data-border="{" ".join(num(b) for b in border)}"' if border else ""
    if scale:
        slices += f' data-scale="{num(scale)}"'
    text = (f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{num(width)}"'
            f' height="{num(height)}" viewBox="0 0 {num(width)} {num(height)}"{slices}>{body}</svg>')
    text = re.sub(r"\s+", " ", text)
    text = re.sub(r" ?/>", "/>", text).replace(" >", ">").replace("> <", "><")
    text = text.replace("><", ">\n<")
    target = os.path.join(ROOT, name + ".svg")
    os.makedirs(os.path.dirname(target), exist_ok=True)
    with open(target, "w", encoding="utf-8") as out:
        out.write(text + "\n")
