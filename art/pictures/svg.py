"""The few words of SVG in which all pictures are written. Every function returns markup; y points down."""
import base64
import colorsys
import io
import re
from functools import cache
from pathlib import Path
from typing import Callable, NamedTuple
from zlib import crc32

from fontTools.pens.svgPathPen import SVGPathPen
from fontTools.ttLib import TTFont

PROJECT = Path(__file__).resolve().parents[2]
RES = PROJECT / 'res'
ICON_FONT, DISPLAY_FONT = 'materialdesignicons-webfont.ttf', 'NotoSans-CondensedBlackItalic.ttf'
WHITE, NAVY = '#FFFFFF', '#10233F'


class Picture(NamedTuple):
    path: str                   # under res/, without ".png"
    size: tuple                 # pixels
    draw: Callable[[], str]
    view: tuple = (0, 0, 100, 100)


def gradient(name, colours):
    last = len(colours) - 1
    stops = ''.join(f'<stop offset="{index / last}" stop-color="{colour}"/>' for index, colour in enumerate(colours))
    return f'<linearGradient id="{name}" x2="0" y2="1">{stops}</linearGradient>'


def document(picture):
    """Colours written as "#top #bottom" become vertical gradients here."""
    body = picture.draw()
    fades = sorted(set(re.findall(r'"(#\w+(?: #\w+)+)"', body)))
    for index, colours in enumerate(fades):
        body = body.replace(f'"{colours}"', f'"url(#fade{index})"') + gradient(f'fade{index}', colours.split())
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{picture.size[0]}" height="{picture.size[1]}" '
            f'viewBox="{" ".join(map(str, picture.view))}" stroke-linecap="round" stroke-linejoin="round">{body}</svg>')


def channels(colour):
    return [int(colour[at:at + 2], 16) / 255 for at in (1, 3, 5)]


def from_channels(values):
    return '#' + ''.join(f'{round(value * 255):02X}' for value in values)


def mix(one, other, share):
    return from_channels(a + (b - a) * share for a, b in zip(channels(one), channels(other)))


def lighter(colour, share=.25):
    return mix(colour, WHITE, share)


def darker(colour, share=.25):
    """Shadows gain saturation, or they would look dirty."""
    hue, saturation, value = colorsys.rgb_to_hsv(*channels(colour))
    if saturation < .08:
        return mix(colour, '#1C2C4C', share)
    return from_channels(colorsys.hsv_to_rgb(hue, min(1, saturation + share * .45), value * (1 - share)))


def paint(fill, edge, width, opacity):
    return f'fill="{fill}" opacity="{opacity}"' + (f' stroke="{edge}" stroke-width="{width}"' if edge else '')


def shape(outline, fill, edge=None, width=2, opacity=1):
    return f'<path d="{outline}" {paint(fill, edge, width, opacity)}/>'


def line(outline, colour, width=2, opacity=1):
    return shape(outline, 'none', colour, width, opacity)


def oval_outline(x, y, across, down=None):
    down = down or across
    return f'M{x - across} {y}a{across} {down} 0 1 0 {2 * across} 0a{across} {down} 0 1 0 {-2 * across} 0Z'


def box_outline(x, y, width, height, radius):
    corner, across, down = f'a{radius} {radius} 0 0 1', width - 2 * radius, height - 2 * radius
    return (f'M{x + radius} {y}h{across}{corner} {radius} {radius}v{down}{corner} {-radius} {radius}'
            f'h{-across}{corner} {-radius} {-radius}v{-down}{corner} {radius} {-radius}Z')


def oval(x, y, across, down, fill, edge=None, width=2, opacity=1):
    return shape(oval_outline(x, y, across, down), fill, edge, width, opacity)


def disc(x, y, radius, fill, edge=None, width=2, opacity=1):
    return oval(x, y, radius, radius, fill, edge, width, opacity)


def box(x, y, across, down, radius, fill, edge=None, width=2, opacity=1):
    return shape(box_outline(x, y, across, down, radius), fill, edge, width, opacity)


def solid(outline, colour, width=1.8):
    """The cartoon's way to fill: lit from above, with an outline in its own dark."""
    return shape(outline, f'{lighter(colour, .14)} {darker(colour, .09)}', darker(colour, .52), width)


def ball(x, y, radius, colour, width=1.8):
    return solid(oval_outline(x, y, radius), colour, width)


def block(x, y, across, down, radius, colour, width=1.8):
    return solid(box_outline(x, y, across, down, radius), colour, width)


def tube(outline, colour, width, edge=1.6):
    return line(outline, darker(colour, .52), width + 2 * edge) + line(outline, colour, width)


def moved(body, x=0, y=0, scale=1, turn=0):
    return f'<g transform="translate({x} {y}) rotate({turn}) scale({scale})">{body}</g>'


def placed(icon, x, y, size, turn=0):
    """Something drawn in a square of 100, with its middle at x, y."""
    return moved(moved(icon, -50, -50), x, y, size / 100, turn)


def mirrored(body):
    return body + moved(body, scale='-1 1')


def around(body, count):
    return ''.join(moved(body, turn=360 * index / count) for index in range(count))


def faint(body, opacity):
    return f'<g opacity="{opacity}">{body}</g>'


def clipped(body, outline):
    name = f'clip{crc32(outline.encode())}'
    return f'<clipPath id="{name}"><path d="{outline}"/></clipPath><g clip-path="url(#{name})">{body}</g>'


def blurred(body, sigma):
    blur = f'<feGaussianBlur stdDeviation="{sigma}"/>'
    return (f'<filter id="blur{sigma}" x="-1" y="-1" width="3" height="3">{blur}</filter>'
            f'<g filter="url(#blur{sigma})">{body}</g>')


def greyed(body):
    return f'<filter id="grey"><feColorMatrix type="saturate" values="0"/></filter><g filter="url(#grey)">{body}</g>'


def sparkle(x, y, radius, colour=WHITE):
    return moved(shape('M0-1Q.14-.14 1 0Q.14 .14 0 1Q-.14 .14-1 0Q-.14-.14 0-1Z', colour), x, y, radius)


def bitmap(image, x, y, width):
    data = io.BytesIO()
    image.save(data, 'PNG', compress_level=1)
    return (f'<image x="{x}" y="{y}" width="{width}" height="{width * image.height / image.width}" '
            f'href="data:image/png;base64,{base64.b64encode(data.getvalue()).decode()}"/>')


@cache
def font(file):
    return TTFont(RES / 'fonts' / file)


def font_outline(file, name):
    glyphs = font(file).getGlyphSet()
    pen = SVGPathPen(glyphs)
    glyphs[name].draw(pen)
    return pen.getCommands(), glyphs[name].width


def glyph(name, x, y, size, colour, edge=None, width=2):
    """An icon of the game's icon font, by the font's own name for it, placed by its em square."""
    scale, outline = size / 512, font_outline(ICON_FONT, name)[0]
    upright = ' '.join(reversed(colour.split()))      # fonts count y upwards
    body = (shape(outline, edge, edge, 2 * width / scale) if edge else '') + shape(outline, upright)
    return moved(body, x - size / 2, y + size * 3 / 8, f'{scale} {-scale}')


def words(text, x, y, size, colour, edge=None, width=2):
    """Capitals and digits of the display font, centred on x, y."""
    scale, advance, outlines, fills = size / 1000, 0, '', ''
    upright = ' '.join(reversed(colour.split()))      # fonts count y upwards
    for letter in text:
        outline, step = font_outline(DISPLAY_FONT, font(DISPLAY_FONT).getBestCmap()[ord(letter)])
        if edge:
            outlines += moved(shape(outline, edge, edge, 2 * width / scale), advance)
        fills += moved(shape(outline, upright), advance)
        advance += step
    body = outlines + moved(outlines, y=-width / scale) + fills
    return moved(body, x - (advance + 40) * scale / 2, y + size * .357, f'{scale} {-scale}')
