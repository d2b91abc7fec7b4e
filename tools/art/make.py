#!/usr/bin/python3
"""Makes content/art and content/art.json from nothing.

    make.py                 everything (one to three minutes)
    make.py hero wizard     one line of a list again: hero, monster, item, skill or mark
    make.py group props     one group again: interface, buildings, houses, props, effects, scenes, landscapes, maps, walks, guide, banners, wheels, year or emblems
    make.py contact         one sheet of all pictures -> contact.png
    make.py icons           all icons at hand with their names -> icons.png
    make.py pieces badger   numbered pieces of an icon -> pieces.png, to choose the letters of its papers
"""
import importlib
import json
import multiprocessing
import os
import sys
import time

os.environ['OMP_NUM_THREADS'] = '1'     # one process a core is enough

import numpy as np
from PIL import Image, ImageDraw

import figures
import pictures
from paper import CONTENT, HERE, ICONS, Icon

LISTS = {'hero': 'heroes.txt', 'monster': 'monsters.txt', 'item': 'items.txt', 'skill': 'skills.txt', 'mark': 'marks.txt'}
GROUPS = ('interface', 'buildings', 'houses', 'props', 'effects', 'scenes', 'landscapes', 'maps', 'walks', 'guide', 'banners', 'wheels', 'year', 'emblems')
TAKEN_FROM = {'houses': 'buildings'}    # drawn again with that group, whose pictures it shows
ABOUT = {
    'size': 'width and height in texture pixels; draw at size / unit on the 1280 x 720 canvas',
    'unit': 'texture pixels per canvas pixel; 2 where it is not given',
    'pivot': 'the point that is placed and turned, in texture pixels: foot, hub, thread, tip, joint; '
             'of hills, strips and curtains: the upper corner of the canvas',
    'border': '9-slice borders top right bottom left in texture pixels, the shadow margin included',
    'margin': 'baked shadow around the piece: draw the texture this much larger than the box on every side',
    'hang': 'moving layers: put the pivot of `texture` at `at`; `flip` mirrors it',
    'tile': 'repeats along x, y or both; clamp the other way',
    'blend': 'screen or multiply (colour x alpha first); otherwise normal, straight alpha',
    'tint': 'white, to be coloured by the game',
    'puppets': 'layers of a hero, lowest first; `at` = where the pivot (joint) of the layer lies from the foot, in texture pixels',
}


def few_colours(im):
    """160 or 256 colours, unless it shows: in many pixels, or as a stain in a few."""
    rgba = np.asarray(im, np.int16)
    for n in (160, 256):
        q = im.quantize(n, Image.Quantize.LIBIMAGEQUANT)
        wrong = np.abs(np.asarray(q.convert('RGBA'), np.int16) - rgba).max(2) * (rgba[..., 3] > 60)
        if (wrong > 40).mean() < .001 and (wrong * (rgba[..., 3] / 255)).max() < 100:
            return q
    return im


def save(out, name, im, trim=False, exact=False, pivot=None, **more):
    """Write one texture; few colours where it does not show. Adds its entry to `out`."""
    info = {k: v for k, v in more.items() if v not in (None, False)}
    if trim:
        x, y, X, Y = im.getchannel('A').point(lambda a: 255 * (a > 2)).getbbox()
        x, y, X, Y = max(x - 1, 0), max(y - 1, 0), min(X + 1, im.width), min(Y + 1, im.height)
        im = im.crop((x, y, X, Y))
        pivot = [pivot[0] - x, pivot[1] - y]
    if pivot:
        info['pivot'] = [round(float(v), 1) for v in pivot]
    file = os.path.join(CONTENT, 'art', name + '.png')
    os.makedirs(os.path.dirname(file), exist_ok=True)
    if not exact:
        im = few_colours(im)
    im.save(file, optimize=True)
    out[name] = {'size': list(im.size), **info}


def jobs(kind=None, name=None):
    for k, file in LISTS.items():
        if kind in (None, k):
            rows = (figures if k in ('hero', 'monster') else pictures).read(os.path.join(HERE, file))
            yield from ((k, r) for r in rows if name in (None, r[0]))
    for g in GROUPS:
        if kind is None or kind == 'group' and name in (g, TAKEN_FROM.get(g)):
            yield from ((g, i) for i in range(len(importlib.import_module(g).ALL)))


def work(job):
    kind, row = job
    out = {}
    keep = lambda *a, **k: save(out, *a, **k)
    if kind in ('hero', 'monster'):
        getattr(figures, kind)(*row, keep)
    elif kind in LISTS:
        getattr(pictures, kind)(*row, keep)
    else:
        importlib.import_module(kind).ALL[row](keep)
    return out


def contact(textures):
    """One sheet of everything, by folder."""
    W, cell = 1760, {'heroes': 104, 'monsters': 84, 'bosses': 150, 'buildings': 130, 'scenes': 110, 'props': 76, 'effects': 60,
        'bases': 76}
    sheet, y = Image.new('RGB', (W, 6000), '#DCCBA4'), 8
    pen = ImageDraw.Draw(sheet)
    for folder in ('heroes', 'portraits', 'monsters', 'bosses', 'buildings', 'bases', 'props', 'items', 'skills', 'marks', 'menu',
        'effects', 'ui', 'scenes'):
        names = [n for n in textures if n.startswith(folder + '/') and (folder != 'heroes' or n.endswith('/figure'))]
        c, x = cell.get(folder, 58), 8
        pen.text((8, y), f'{folder}  {len(names)}', fill='#3B2A33')
        y += 14
        for n in names:
            im = Image.open(os.path.join(CONTENT, 'art', n + '.png')).convert('RGBA')
            im.thumbnail((c - 4, c - 4), Image.Resampling.LANCZOS)
            if x + c > W:
                x, y = 8, y + c
            if textures[n].get('tint') or textures[n].get('blend') == 'screen':
                pen.rectangle((x, y, x + c - 5, y + c - 5), fill='#3F2E4B')
            sheet.paste(im, (x + (c - 4 - im.width) // 2, y + (c - 4 - im.height) // 2), im)
            x += c
        y += c + 6
    sheet.crop((0, 0, W, y)).quantize(256, Image.Quantize.LIBIMAGEQUANT).save('contact.png', optimize=True)


def pieces(icon):
    n, im = 720, Image.new('RGB', (720, 720), '#333')
    pen = ImageDraw.Draw(im)
    for i, m in enumerate(Icon(icon, n, n, n / 2, n / 2, n * .95).pieces()):
        im.paste(('#E65040', '#50AA5A', '#4682DC', '#F0BE3C', '#B45AC8', '#F0F0E6', '#5AC8C8')[i % 7], (0, 0),
            Image.fromarray((m * 255).astype('uint8')))
        ys, xs = (m > .5).nonzero()
        if len(ys):
            j = ((xs - xs.mean()) ** 2 + (ys - ys.mean()) ** 2).argmin()
            pen.text((xs[j], ys[j]), str(i), fill='black', anchor='mm', stroke_width=2, stroke_fill='white')
    im.save('pieces.png')


def icons():
    names, c, row = sorted(ICONS), 96, 18
    im = Image.new('L', (row * c, -(-len(names) // row) * (c + 12)), 255)
    pen = ImageDraw.Draw(im)
    for i, n in enumerate(names):
        x, y = i % row * c, i // row * (c + 12)
        im.paste(0, (x, y), Image.fromarray((Icon(n, c, c, c / 2, c / 2, c - 12).m * 255).astype('uint8')))
        pen.text((x + c / 2, y + c + 4), n[:16], fill=0, anchor='mm')
    im.save('icons.png')


def main(kind=None, name=None):
    if kind in ('pieces', 'icons'):
        return pieces(name) if name else icons()
    start, file = time.time(), os.path.join(CONTENT, 'art.json')
    todo = list(jobs(kind, name))
    with open(file, encoding='utf8') as f:
        textures = json.load(f)['textures']
    if kind == 'contact':
        return contact(textures)
    with multiprocessing.Pool() as pool:
        for out in pool.imap_unordered(work, todo):
            textures.update(out)
    textures = dict(sorted(textures.items()))
    puppets = {}
    for n in textures:
        if n.startswith('heroes/') and n.endswith('/figure'):
            hero = n.split('/')[1]
            puppets[hero] = [{'texture': f'heroes/{hero}/{layer}',
                'at': [round((p - f) * .75, 1) for p, f in zip(figures.JOINT[part], figures.FOOT)]}
                             for layer, part in figures.ORDER]
    with open(file, 'w', encoding='utf8') as f:
        row = lambda d: ',\n'.join(f'  {json.dumps(k)}: {json.dumps(v)}' for k, v in d.items())
        f.write('{\n"about": {\n%s\n},\n"textures": {\n%s\n},\n"puppets": {\n%s\n}\n}\n' % (row(ABOUT), row(textures),
            row(puppets)))
    print(f'{len(textures)} textures, {time.time() - start:.0f} s')


if __name__ == '__main__':
    main(*sys.argv[1:])
