"""What years of driving leave in an engine bay: dust, films and splashes of oil."""
import io
import subprocess

import numpy as np
from PIL import Image

from svg import bitmap

NOISE, SIDE = 640, 2048      # pixels; drawn finer than it is kept, so that blots have smooth edges
# Amber: dark blots would hide the labels and read as mould.
DUST, FILM, OIL = (205, 178, 134), (140, 104, 62), (92, 58, 26)


def clouds(seed, roughness, stretch=1.0):
    """Noise whose edges join. Its values are spread evenly from 0 to 1, so that a threshold is a share of the area.
    The lower the `roughness`, the finer; a `stretch` below 1 draws it out sideways."""
    waves = np.fft.fftfreq(NOISE) * NOISE
    across, down = np.meshgrid(waves * stretch, waves)
    size = np.hypot(across, down).clip(1)
    noise = np.fft.fft2(np.random.default_rng(seed).standard_normal((NOISE, NOISE)))
    spectrum = np.fft.fftshift(noise * size ** -roughness * np.exp(-(4 * size / NOISE) ** 2) * (size > 2.5))
    field = np.fft.ifft2(np.fft.ifftshift(np.pad(spectrum, (SIDE - NOISE) // 2))).real
    return np.argsort(np.argsort(field.ravel())).reshape(SIDE, SIDE) / SIDE ** 2


def step(low, high, values):
    share = ((values - low) / (high - low)).clip(0, 1)
    return share * share * (3 - 2 * share)


def bay_grime():
    grain, splashes = clouds(7, .5), clouds(12, 1.55, .5)
    dried_rim = .34 * step(.97, .90, splashes)
    layers = ((DUST, .16 + .34 * step(.3, .95, clouds(5, 1.7)) * (.55 + .45 * grain)),
              (FILM, .42 * step(.72, .9, clouds(8, 1.25)) * (.5 + .5 * grain)),
              (OIL, step(.90, .915, splashes) * (.40 + dried_rim + .12 * grain)),
              (OIL, .6 * step(.985, .992, clouds(3, .9, .35))))
    colour, cover = np.zeros((SIDE, SIDE, 3)), np.zeros((SIDE, SIDE, 1))
    for paint, amount in layers:
        share = amount[..., None]
        colour, cover = colour * (1 - share) + np.array(paint) * share, cover * (1 - share) + share
    pixels = np.dstack([colour / cover.clip(1e-3), cover * 255]).clip(0, 255).astype(np.uint8)
    return bitmap(in_few_colours(Image.fromarray(pixels).reduce(2)), 0, 0, 100)


def in_few_colours(image):
    """Half the bytes: among blots nobody sees the steps."""
    data = io.BytesIO()
    image.save(data, 'PNG')
    few = subprocess.run(['pngquant', '--nofs', '32', '-'], input=data.getvalue(), stdout=subprocess.PIPE, check=True)
    return Image.open(io.BytesIO(few.stdout)).convert('RGBA')
