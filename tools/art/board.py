#!/usr/bin/python3
"""Draws a battle map, seen from above, into one texture.

    board.py boards/meadow.json          -> content/art/boards/meadow/board.png (and where the field lies in it)
    board.py boards/meadow.json --view   -> also meadow_view.jpg: the board on its table, with all that stands on it

The list (units: 1 = about one canvas pixel at the near edge of the board):
    size        width, height                      theme    a key of THEMES below
    roads       centre lines as points, from the monsters' gate to the end; 92 wide, they may meet and cross
    ponds, meadows   outlines as points            posts    places for heroes: x, y
    decoration  flat things: [kind, x, y, size, turn]   kinds: grass flowers pebbles leaves lilies bridge arrow
    planks      how many floorboards the field has
    sides       a stage for replayed fights: the left team's marks by id; the right team's mirror them
    levels      the names under which the game asks for it, if not the file's
    special     more levels on the same board, by name: places of chests; objects to tap as [id, x, y]; an escort as
                [id, the point of the first road where it starts]
    like        a board whose list holds for what this one leaves out, but for its levels
    stand       things that stand up, drawn by the game: [texture, x, y, width]; their shadow is printed on the board
"""
import json
import math
import os
import sys

import numpy as np
from PIL import Image

from battlefields import read_board
from paper import CONTENT, Paper, blur, circle, path, shift
from scenes import curve

SIDE, TOP, BOTTOM, WIDTH = 52, 46, 92, 2048      # units around the field (card rim, shadow); pixels of the texture
TEAM = 6      # the marks 1 to 6 of a side are its heroes' places
THEMES = {   # rim, its side; hedge, its side; field, its side; meadow; verge; road, its side; pond, its depth; print
    'meadow': 'D9BE8B 9C7648 5F8A4C 41643A 8DAA5C 5E7F45 A3BE6C 7B9A4E EFD8A8 B8935C 5E93A8 22384A 6F9146',
    'autumn': 'C99A6A 8A5F40 9C6A3A 6E4526 D0A65A A37A3C DDBA74 B58C46 F2E2BC B8935C 4F8A8C 1F3F48 B0813E',
    'snow': 'C4B8A8 8C8078 6F8F9C 4A6A7A DCE6E6 A9BEC4 EDF2EE BFD0D4 E3CFA8 A98F6A 6FA6C4 2F5878 B4C8CE',
    'dusk': 'D9B98B 8C6A58 5A5A7A 3E3A58 8C8F6A 5E6250 A3A478 7A7C5C EBCFA6 A98368 4F6F98 22304A 6E7254',
    'storm': 'B98A62 7A5340 7A4A3A 54302A B98A56 8A5F3A C9A066 9C7444 EAD2AC A57F5C 4A7480 1F3540 96683A',
    'ice': 'CBBFC0 8F8690 5F8CAC 3F6484 C9DDE8 94B4C8 E0EEF4 AECAD8 E6D6B8 A9967A 5E9CCB 285A80 A4C0D0',
    'night': '8A6F7A 5B4452 3F5A5E 28403F 55786A 3A5A50 66897A 4A6B5E C9AE94 8F7263 41658C 1C2A48 476A5E',
    'stage': 'EFAE3C A8742A 8E3230 5E2024 C99A6A 8A5F40 B8452F 7B5A3A EFD8A8 B8935C 41658C 1C2A48 8A5F40',
    'deck': 'EFAE3C A8742A 3F7F96 26536A DDBF94 9C7648 3D8C8E 8A6A46 EFD8A8 B8935C 41658C 1C2A48 A27E52',
    'court': 'B9A7C4 6E5A80 4B3A66 2E2344 A9B3C4 6F7A92 6A4F8C 6B7690 EFD8A8 B8935C 41658C 1C2A48 7F8AA2',
    'den': 'C98A4A 7E5230 4A3A40 2C2228 A98C70 6E543E 8A3E32 6B5038 EFD8A8 B8935C 41658C 1C2A48 7A5F48',
}


def draw(b):
    w, h = b['size']
    k = WIDTH / (w + 2 * SIDE)
    p = Paper(WIDTH, (h + TOP + BOTTOM) * k, k * .9, (-SIDE, -TOP, w + 2 * SIDE, h + TOP + BOTTOM))
    rim, rim2, hedge, hedge2, field, field2, meadow, verge, road, road2, pond, deep, ink = THEMES[b.get('theme', 'meadow')].split()

    def lay(m, colour, thick=0, side=None, lift=.6, edge=.9):
        """A sheet with a visible cut edge below."""
        if thick:
            e = m
            for t in range(1, int(thick * k) + 1):
                e = np.maximum(e, shift(m, 0, t))
            p.sheet(e, side, lift=lift, edge=.3, shade=0, grain_=0)
        p.sheet(m, colour, lift=0 if thick else lift, edge=edge, shade=.04, grain_=0)
        return m

    lines = lambda ls, width, more='': p.draw(*(path(curve(r), width, more) for r in ls)) if ls else 0 * p.a
    card = lambda e: p.draw(f'<rect x="{-e}" y="{-e}" width="{w + 2 * e}" height="{h + 2 * e}" rx="40"/>')
    lay(card(34), rim, 14, rim2)
    lay(card(20), hedge, 6, hedge2, .5)
    lay(card(0), field, 5, field2, .5)
    inside = card(0)
    if 'planks' in b:
        p.tint(p.draw(path(seams(w, h, b['planks']), 3)) * inside, ink, .55)
    for o in b.get('meadows', []):
        lay(p.draw(curve(o, True)) * inside, meadow, lift=.5)
        if 'sides' in b:
            middle = np.mean(o, 0)
            hem = (middle + (np.array(o) - middle) * (.92, .88)).tolist()
            p.tint(p.draw(path(curve(hem, True), 5, 'stroke-dasharray="18 14"')), rim, .9)
    for o in b.get('ponds', []):
        m = p.draw(curve(o, True)) * inside
        p.sheet(m, pond, lift=0, shade=.04, grain_=0)
        p.tint(blur(shift(1 - m, 3 * k, 9 * k), 6 * k) * m, deep, .55)
        cx, cy = np.mean(o, 0)
        for x, y, s in ((-30, -8, 40), (26, 22, 32), (34, -26, 28)):
            p.tint(p.draw(path(f'M{cx + x} {cy + y}q{s / 2} {-s / 4} {s} 0t{s} 0', 5)) * m, 'E4F2F2', .6)
    line_up = [(u, y) for id, (x, y) in b.get('sides', {}).items() if int(id) <= TEAM for u in (x, w - x)]
    for x, y in b.get('posts', line_up):
        p.tint(p.draw(circle(x, y, 56)) * inside, ink, .5)
        p.tint(p.draw(path(circle(x, y, 49), 3, 'stroke-dasharray="11 13"')) * inside, 'FFF4DC', .55)
    lay(lines(b['roads'], 112) * inside, verge, lift=.3, edge=.4)
    for kind, *at in b.get('decoration', []):
        if kind not in ('bridge', 'arrow'):
            flat(p, kind, ink, *at)
    lay(lines(b['roads'], 92), road, 8, road2, .9)
    p.tint(lines(b['roads'], 3.2, 'stroke-dasharray="16 20"'), road2, .75)
    for kind, *at in b.get('decoration', []):
        if kind in ('bridge', 'arrow'):
            flat(p, kind, road2, *at)
    for name, x, y, width in b.get('stand', []):
        p.tint(shadow(name, x, y, width, p, k), '1D1226', .3)
    p.drop(5 * k, 14 * k, 8 * k, .5)
    return p


def seams(w, h, planks):
    """The joints of floorboards that run across, their ends staggered."""
    wide = h / planks
    along = [f'M0 {i * wide}H{w}' for i in range(1, planks)]
    ends = [f'M{x} {i * wide}v{wide}' for i in range(planks) for x in range(90 + i * 170 % 420, w, 420)]
    return ''.join(along + ends)


ART = {}


def art(name):
    """A texture of the kit and its entry."""
    if not ART:
        with open(os.path.join(CONTENT, 'art.json'), encoding='utf8') as f:
            ART.update(json.load(f)['textures'])
    return Image.open(os.path.join(CONTENT, 'art', name + '.png')).convert('RGBA'), ART[name]


def shadow(name, x, y, width, p, k):
    """The sprite's outline laid flat, away from the lamp, pinned at the foot."""
    im, t = art(name)
    f = width * k / im.width
    px, py = t['pivot']
    x, y = (x + SIDE) * k, (y + TOP) * k
    # from the board back to the sprite: up = away from the foot
    return blur(np.asarray(im.getchannel('A').point(lambda a: 255 * (a > 200)).transform(
        (p.w, p.h), Image.Transform.AFFINE, (1 / f, .68 / f, px - (x + .68 * y) / f, 0, 1.3 / f, py - 1.3 * y / f),
            Image.Resampling.BILINEAR), np.float32) / 255, 2 * k)


def flat(p, kind, ink, x, y, size=60, turn=0):
    """Small cuttings that lie on the field."""
    r = np.random.RandomState(int(x * 7 + y * 13) % 2 ** 31)
    put = lambda d, c, lift=.35: p.sheet(
        p.draw(f'<g transform="translate({x} {y}) rotate({turn}) scale({size / 60})">{path(d)}</g>'), c, lift=lift, grain_=0,
        shade=0)
    if kind == 'grass':
        for _ in range(4):
            a, b = r.uniform(-26, 26), r.uniform(-18, 18)
            blades = path(f'M{a - 7} {b - 9}Q{a - 3} {b - 3} {a} {b}Q{a + 1} {b - 8} {a + 3} {b - 14}M{a} {b}Q{a + 4} {b - 5} {a + 10} {b - 7}', 3)
            p.tint(p.draw(f'<g transform="translate({x} {y}) scale({size / 60})">{blades}</g>'), ink, .9)
    elif kind == 'flowers':
        for c in ('F3A9B8', 'FFF4DC', 'F7C65A', 'FFF4DC')[:3 + int(x) % 2]:
            a, b = r.uniform(-26, 26), r.uniform(-20, 20)
            put(''.join(circle(round(a + 6 * math.cos(t * 1.257), 1), round(b + 6 * math.sin(t * 1.257), 1), 4.6) for t in range(
                5)).replace('Z', 'Z '), c)
            put(circle(a, b, 3.6), 'E5A03A', 0)
    elif kind == 'pebbles':
        for i in range(5):
            put(circle(r.uniform(-28, 28), r.uniform(-18, 18), r.uniform(5, 11)), ('CFC4B4', 'A89C9E', 'B9ADA0')[i % 3])
    elif kind == 'leaves':
        for i in range(5):
            a, b, s = r.uniform(-28, 28), r.uniform(-20, 20), r.choice([-1, 1])
            put(f'M{a - 9 * s} {b + 6}Q{a - 9 * s} {b - 7} {a + 9 * s} {b - 7}Q{a + 9 * s} {b + 6} {a - 9 * s} {b + 6}Z',
                ('D9822F', 'B8452F', 'F0B13F')[i % 3])
    elif kind == 'lilies':
        for i in range(3):
            a, b = (-22, 12, 26)[i], (6, -12, 14)[i]
            put(f'M{a} {b}L{a + 13} {b - 6}A14 14 0 1 0 {a + 13} {b + 6}Z', ('5B8A50', '6F9B4A', '7DA85F')[i])
        put('M12 -18L16 -11L24 -12L19 -6L22 1L14 -2L8 3L8 -5L1 -9L9 -11Z', 'F3A9B8')
    elif kind == 'bridge':
        put('M-62 -58H62V58H-62Z', '7A4A33', .8)
        for i in range(-6, 6):
            put(f'M{i * 10 + 1} -54h8.6v108h-8.6Z', 'B98A5E' if i % 2 else 'C99A6A', .2)
        put('M-66 -62H66V-50H-66ZM-66 50H66V62H-66Z', '9C6A45', .6)
    elif kind == 'arrow':
        put('M-26 -7H6V-20L30 0L6 20V7H-26Z', 'CB4630', .4)


def camera(w, h):
    """Matrix from board units to the 1280 x 720 canvas: a slanted table."""
    a, b = [], []
    for (x, y), (u, v) in zip(((0, 0), (w, 0), (w, h), (0, h)), ((196, 112), (1084, 112), (1352, 612), (-72, 612))):
        a += [[x, y, 1, 0, 0, 0, -u * x, -u * y], [0, 0, 0, x, y, 1, -v * x, -v * y]]
        b += [u, v]
    return np.append(np.linalg.solve(a, b), 1).reshape(3, 3)


def view(b, board, bare=False):
    """How the game shows it: backdrop, table, board, then all that stands, far things first."""
    z, (w, h) = 2, b['size']
    cam = np.diag([z, z, 1]) @ camera(w, h)
    out = Image.new('RGBA', (1280 * z, 720 * z), '#3A2A48')

    def warp(im, to_units):
        """Lay a flat picture on the table; `to_units`: its pixels -> board units."""
        back = np.linalg.inv(cam @ to_units)
        q = (back / back[2, 2]).ravel()[:8]
        return im.transform(out.size, Image.Transform.PERSPECTIVE, q, Image.Resampling.BICUBIC)

    for name in ('sun_dusk', 'hill_dusk'):
        im, t = art('scenes/' + name)
        x, y = {'sun_dusk': (640, 70), 'hill_dusk': (0, 0)}[name]
        out.alpha_composite(im, (max(0, int(x * z - t['pivot'][0])), max(0, int(y * z - t['pivot'][1]))))
    wood = art('scenes/table')[0]
    table = Image.new('RGBA', (wood.width * 6, wood.height * 3))
    for i in range(6):
        for j in range(3):
            table.paste(wood, (i * wood.width, j * wood.height))
    u = w / 1400 * 3200 / table.width
    out.alpha_composite(warp(table, np.array([[u, 0, -900 * w / 1400], [0, u, -24], [0, 0, 1]])))
    k = (w + 2 * SIDE) / board.width
    out.alpha_composite(warp(board, np.array([[k, 0, -SIDE], [0, k, -TOP], [0, 0, 1]])))
    if not bare:
        at = lambda x, y: (lambda v: v[:2] / v[2])(cam @ (x, y, 1))
        things = [('bases/plus', x, y, 84) for x, y in b.get('posts', [])] + [tuple(s) for s in b.get('stand', [])]
        for name, x, y, width in sorted(things, key=lambda s: s[2]):
            im, t = art(name)
            f = (at(x + 50, y)[0] - at(x - 50, y)[0]) / 100 * width / im.width
            x, y = at(x, y) - np.array(t['pivot']) * f
            for im, x, y in [(im, x, y)] + [(q, x + h['at'][0] * f - u['pivot'][0] * f, y + h['at'][1] * f - u['pivot'][1] * f)
                                            for h in t.get('hang', []) for q, u in [art(h['texture'])]]:
                im = im.resize((max(1, round(im.width * f)), max(1, round(im.height * f))), Image.Resampling.LANCZOS)
                out.paste(im, (round(x), round(y)), im)
    return out.convert('RGB').resize((1280, 720), Image.Resampling.BOX)


if __name__ == '__main__':
    for name in [a for a in sys.argv[1:] if not a.startswith('-')]:
        b = read_board(name)
        p = draw(b)
        im = p.image()
        board = os.path.splitext(os.path.basename(name))[0]
        out = os.path.join(CONTENT, 'art', 'boards', board, 'board')
        os.makedirs(os.path.dirname(out), exist_ok=True)
        im.quantize(256, Image.Quantize.LIBIMAGEQUANT).save(out + '.png', optimize=True)
        if '--view' in sys.argv:
            view(b, im).save(board + '_view.jpg', quality=88)
        k = p.w / p.view[2]
        print(f'{out}.png  {im.width}x{im.height}; the field begins at pixel {SIDE * k:.1f}, {TOP * k:.1f}; 1 unit = {k:.4f} pixels')
