"""Makes the editor's font families from Roboto Condensed: makefonts.py SOURCE_FOLDER TARGET_FOLDER

Each family is made for one size, which its name gives. There, capitals and lines are whole pixels high, so
that small text has sharp edges and stands where the forms expect it.
"""
import sys
from dataclasses import dataclass
from math import cos, pi, sin
from pathlib import Path

from fontTools import subset
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont


@dataclass
class Face:
    file: str
    family: str
    weight: str  # of the glyphs; forms ask for every family in normal weight, "7 Bold" too
    size: int
    capitals: int  # their height in pixels at that size, likewise the two parts of a line
    ascent: int
    descent: int
    style: str = 'Regular'


FACES = [
    Face('font7reg.ttf', 'Brevandi font 7 Reg', 'Regular', 7, 6, 6, 2),
    Face('font7bold.ttf', 'Brevandi font 7 Bold', 'Bold', 7, 6, 6, 2),
    Face('font7mono.ttf', 'Brevandi font 7 Mono', 'Regular', 7, 6, 6, 2),
    Face('font8.ttf', 'Brevandi font 8', 'Regular', 8, 7, 8, 2),
    Face('font8bold.ttf', 'Brevandi font 8', 'Bold', 8, 7, 8, 2, 'Bold'),
    Face('fontrogan8.ttf', 'Brevandi font Rogan 8', 'Regular', 8, 7, 8, 2),
    Face('font10.ttf', 'Brevandi font 10', 'Regular', 10, 7, 9, 3),
]

CHARACTERS = [*range(0x20, 0x7F), *range(0xA0, 0x180), *range(0x2010, 0x2027), 0x20AC, 0x2122, 0x2212]

# The signs of the instrument's display, at the characters that texts have for them. What Roboto lacks is drawn
# below and goes by its name.
SIGNS = {
    'É': 'quarter', 'Ñ': 'eighth', 'Ö': 'sixteenth', 'Ü': 'thirtysecond', 'á': '³',  # a triplet's 3
    'º': 'arrow', '†': '∞', '\uFB01': '°',
    '\uFB02': '…',  # controls end a text with it where they had to cut it
}


def made(source: Path, face: Face) -> TTFont:
    font = TTFont(source / f'RobotoCondensed-{face.weight}.ttf', recalcTimestamp=False)
    for flags, name in enumerate(['quarter', 'eighth', 'sixteenth', 'thirtysecond']):
        add(font, name, note(flags))
    add(font, 'arrow', [[(0, 600), (0, 820), (520, 820), (520, 1080), (950, 710), (520, 340), (520, 600)]])
    for table in font['cmap'].tables:
        if table.isUnicode():
            table.cmap |= {ord(sign): glyph if glyph in font['glyf'].keys() else table.cmap[ord(glyph)]
                           for sign, glyph in SIGNS.items()}

    subsetter = subset.Subsetter(subset.Options(layout_features=['kern', 'mark', 'ccmp'], name_IDs=['*']))
    subsetter.populate(unicodes=[*CHARACTERS, *map(ord, SIGNS)])
    subsetter.subset(font)

    fit(font, face)
    rename(font, face)
    return font


# A note of up to three flags. Its measures are Roboto's, whose capitals are 1456 high.
def note(flags: int) -> list:
    tilt, stem, top = 0.35, 640, 1900
    head = []
    for corner in range(8):
        x, y = 370 * cos(-corner * pi / 4), 270 * sin(-corner * pi / 4)
        head.append((340 + x * cos(tilt) - y * sin(tilt), 260 + x * sin(tilt) + y * cos(tilt)))
    shapes = [head, [(stem - 190, 300), (stem - 190, top), (stem, top), (stem, 300)]]
    for y in range(top, top - 420 * flags, -420):
        shapes.append([(stem, y - 230), (stem, y), (stem + 420, y - 330), (stem + 420, y - 560)])
    return shapes


def add(font: TTFont, name: str, shapes: list) -> None:
    pen = TTGlyphPen(None)
    for shape in shapes:
        if len(shape) == 8:
            pen.qCurveTo(*shape, None)
        else:
            pen.moveTo(shape[0])
            for point in shape[1:]:
                pen.lineTo(point)
        pen.closePath()
    font['glyf'][name] = glyph = pen.glyph()
    glyph.recalcBounds(font['glyf'])
    font['hmtx'][name] = (glyph.xMax + 130, glyph.xMin)


def fit(font: TTFont, face: Face) -> None:
    head, hhea, os2 = font['head'], font['hhea'], font['OS/2']
    head.unitsPerEm = round(os2.sCapHeight * face.size / face.capitals)
    # Rounded down: a hair more than whole pixels would count as one pixel more.
    ascent = head.unitsPerEm * face.ascent // face.size
    descent = head.unitsPerEm * face.descent // face.size
    hhea.ascent = os2.sTypoAscender = os2.usWinAscent = ascent
    hhea.descent = os2.sTypoDescender = -descent
    os2.usWinDescent = descent
    hhea.lineGap = os2.sTypoLineGap = 0


def rename(font: TTFont, face: Face) -> None:
    bold = face.style == 'Bold'
    font['head'].macStyle = int(bold)
    font['OS/2'].usWeightClass = 700 if bold else 400
    font['OS/2'].fsSelection = 0x20 if bold else 0x40
    full = f'{face.family} {face.style}'
    names = {1: face.family, 2: face.style, 3: full, 4: full, 6: full.replace(' ', '')}
    table = font['name']
    table.names = [n for n in table.names if n.nameID in (0, 13, 14)]
    for identifier, text in names.items():
        table.setName(text, identifier, 3, 1, 0x409)


source, target = map(Path, sys.argv[1:])
target.mkdir(parents=True, exist_ok=True)
for face in FACES:
    made(source, face).save(target / face.file)
