"""Draws the pictures into res/, and a contact sheet of each group into pictures/art/.

    python3 make_pictures.py [WORD ...]       only the groups of these names, or the paths that hold one of the words
"""
import os
import subprocess
import sys
from importlib import import_module
from multiprocessing import Pool
from pathlib import Path

ART = Path(__file__).resolve().parents[1]
sys.path += [str(ART / 'common'), str(ART.parent / 'content' / 'scripts')]
os.environ['OPENBLAS_NUM_THREADS'] = '1'      # the pictures already run side by side

from PIL import Image

from king_pictures import NoPhoto
from svg import PROJECT, RES, document

GROUPS = ('icons', 'job_icons', 'key_pictures', 'car_pictures', 'king_pictures', 'portraits', 'market_cards',
          'chat_pictures', 'part_icons', 'parts_boxes', 'liveries', 'shop_pictures', 'event_pictures',
          'dormant_pictures')
PICTURES = {group: list(import_module(group).pictures()) for group in GROUPS}
SHEET_WIDTH, SHEET_GROUND = 2000, '#5F8FC8'


def piped(data, *command):
    return subprocess.run(command, input=data, stdout=subprocess.PIPE, check=True).stdout


def draw(group, index):
    picture = PICTURES[group][index]
    full = piped(document(picture).encode(), 'rsvg-convert')
    small = piped(full, 'pngquant', '--strip', '--speed', '4', '-')
    file = RES / ('' if '/' in picture.path else '_Named') / f'{picture.path}.png'
    file.parent.mkdir(exist_ok=True)
    file.write_bytes(small)
    return file


def contact_sheet(name, files):
    sheet, x, y, bottom = Image.new('RGB', (SHEET_WIDTH, 8000), SHEET_GROUND), 0, 0, 0
    for file in files:
        tile = Image.open(file).convert('RGBA')
        tile.thumbnail((246, 246) if len(files) < 70 else (162, 130))
        if x + tile.width > SHEET_WIDTH:
            x, y = 0, bottom + 4
        sheet.paste(tile, (x, y), tile)
        x, bottom = x + tile.width + 4, max(bottom, y + tile.height)
    path = PROJECT / 'pictures' / 'art' / f'{name}.png'
    path.parent.mkdir(parents=True, exist_ok=True)
    sheet.crop((0, 0, SHEET_WIDTH, bottom)).save(path)
    print(f'{path}: {len(files)} pictures, {sum(file.stat().st_size for file in files) // 1024} KB')


def main(wishes):
    paths = [picture.path for pictures in PICTURES.values() for picture in pictures]
    for word in wishes:
        if word not in PICTURES and not any(word in path for path in paths):
            sys.exit(f"no group is called '{word}', and no picture's path holds it")
    with Pool(int(os.environ.get('ART_PROCESSES', 3))) as pool:
        for group, pictures in PICTURES.items():
            jobs = [(group, index) for index, picture in enumerate(pictures)
                    if not wishes or group in wishes or any(word in picture.path for word in wishes)]
            if jobs:
                contact_sheet(group, pool.starmap(draw, jobs, 4))


if __name__ == '__main__':
    try:
        main(sys.argv[1:])
    except NoPhoto as fault:
        sys.exit(fault)
