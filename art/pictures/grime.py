"""What years of driving leave in an engine bay: dust, films and splashes of oil."""
import numpy as np
from PIL import Image

from svg import bitmap

SIDE = 640
# Amber: dark blots would hide the labels and read as mould.
DUST, FILM, OIL = (205, 178, 134), (140, 104, 62), (92, 58, 26)


def clouds(seed, roughness, stretch=1.0):
    """Noise whose edges join. Its values are spread evenly from 0 to 1, so that a threshold is a share of the area.
    The lower the `roughness`, the finer; a `stretch` below 1 draws it out sideways."""
    waves = np.fft.fftfreq(SIDE) * SIDE
    across, down = np.meshgrid(waves * stretch, waves)
    size = np.hypot(across, down).clip(1)
    noise = np.fft.fft2(np.random.default_rng(seed).standard_normal((SIDE, SIDE)))
    field = np.fft.ifft2(noise * size ** -roughness * np.exp(-(2 * size / SIDE) ** 2) * (size > 2.5)).real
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
    return bitmap(Image.fromarray(pixels), 0, 0, 100)
