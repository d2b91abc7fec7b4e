#!/usr/bin/python3
"""Draws a battle map, seen from above, into one texture.

    board.py boards/meadow.json          -> content/art/boards/meadow/board.png (and where the field lies in it)
    board.py boards/meadow.json --view   -> also meadow_view.jpg: the board on its table, with all that stands on it

The list (units: 1 = about one canvas pixel at the near edge of the board):
    size        width, height                      theme    a key of THEMES below
    roads       centre lines as points, from the monsters' gate to the end; 92 wide, they may meet and cross
    ponds, meadows   outlines as points            posts    places for heroes: x, y
    advised     by a post's number, the class of the hero who does well there: 1 might, 2 arcane, 3 hunt, 4 ward, 5 care
    decoration  flat things: [kind, x, y, size, turn]   kinds: grass flowers pebbles leaves lilies bridge arrow
    planks      how many floorboards the field has
    sides       a stage for replayed fights: the left team's marks by id; the right team's mirror them
    levels      the names under which the game asks for it, if not the file's
    special     more levels on the same board, by name: places of chests; objects to tap as [id, x, y]; an escort as
                [id, the point of the first road where it starts]; triggers: where on
                its way it calls the next monsters
    like        a board whose list holds for what this one leaves out, but for its levels
    ribbon      true: the game lays the dashes along its roads, and the texture has none
    stand       things that stand up, drawn by the game: [texture, x, y, width]; their shadow is printed on the board
"""
import json
import math
import os
import sys

import numpy as np
from PIL import Image

from battlefields import DASH_BLOCK, read_board
from paper import CONTENT, Paper, blur, circle, path, shift
from scenes import curve

SIDE, TOP, BOTTOM, WIDTH = 52, 46, 92, 2048      # units around the field (card rim, shadow); pixels of the texture
DASH, DASH_WIDTH, DASH_INK = 16, 3.2, .75        # along the roads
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


def canvas(board):
    """An empty board, and how many pixels a unit has."""
    width, height = board['size']
    scale = WIDTH / (width + 2 * SIDE)
    view = -SIDE, -TOP, width + 2 * SIDE, height + TOP + BOTTOM
    return Paper(WIDTH, (height + TOP + BOTTOM) * scale, scale * .9, view), scale


def road_side(board):
    """The colour of the roads' edges and dashes."""
    return THEMES[board.get('theme', 'meadow')].split()[9]


def draw(board):
    """The board from its card up to all that lies flat on it."""
    width, height = board['size']
    paper, scale = canvas(board)
    (rim, rim_side, hedge, hedge_side, field, field_side, meadow, verge, road, edge_of_road, pond, deep,
     ink) = THEMES[board.get('theme', 'meadow')].split()

    def lay(shape, colour, thick=0, side=None, lift=.6, edge=.9):
        """A sheet with a visible cut edge below."""
        if thick:
            below = shape
            for down in range(1, int(thick * scale) + 1):
                below = np.maximum(below, shift(shape, 0, down))
            paper.sheet(below, side, lift=lift, edge=.3, shade=0, grain_=0)
        paper.sheet(shape, colour, lift=0 if thick else lift, edge=edge, shade=.04, grain_=0)

    def card(margin):
        return paper.draw(f'<rect x="{-margin}" y="{-margin}" width="{width + 2 * margin}" height="{height + 2 * margin}" rx="40"/>')

    lay(card(34), rim, 14, rim_side)
    lay(card(20), hedge, 6, hedge_side, .5)
    lay(card(0), field, 5, field_side, .5)
    inside = card(0)
    if 'planks' in board:
        paper.tint(paper.draw(path(seams(width, height, board['planks']), 3)) * inside, ink, .55)
    for outline in board.get('meadows', []):
        lay(paper.draw(curve(outline, True)) * inside, meadow, lift=.5)
        if 'sides' in board:
            middle = np.mean(outline, 0)
            hem = (middle + (np.array(outline) - middle) * (.92, .88)).tolist()
            paper.tint(paper.draw(path(curve(hem, True), 5, 'stroke-dasharray="18 14"')), rim, .9)
    for outline in board.get('ponds', []):
        draw_pond(paper, scale, outline, inside, pond, deep)
    team = [(at, y) for id, (x, y) in board.get('sides', {}).items() if int(id) <= TEAM for at in (x, width - x)]
    for x, y in board.get('posts', team):
        paper.tint(paper.draw(circle(x, y, 56)) * inside, ink, .5)
        paper.tint(paper.draw(path(circle(x, y, 49), 3, 'stroke-dasharray="11 13"')) * inside, 'FFF4DC', .55)
    lay(roads(paper, board, 112) * inside, verge, lift=.3, edge=.4)
    on_roads = ('bridge', 'arrow')
    for kind, *at in board.get('decoration', []):
        if kind not in on_roads:
            flat(paper, kind, ink, *at)
    lay(roads(paper, board, 92), road, 8, edge_of_road, .9)
    if 'ribbon' not in board:
        paper.tint(dashes(paper, board), edge_of_road, DASH_INK)
    for kind, *at in board.get('decoration', []):
        if kind in on_roads:
            flat(paper, kind, edge_of_road, *at)
    for thing in board.get('stand', []):
        paper.tint(shadow(*thing, paper, scale), '1D1226', .3)
    paper.drop(5 * scale, 14 * scale, 8 * scale, .5)
    return paper


def roads(paper, board, wide, more=''):
    if not board['roads']:
        return 0 * paper.a
    return paper.draw(*(path(curve(line), wide, more) for line in board['roads']))


def dashes(paper, board):
    return roads(paper, board, DASH_WIDTH, f'stroke-dasharray="{DASH} {DASH_BLOCK - DASH}"')


def draw_pond(paper, scale, outline, inside, colour, deep):
    """Water that is darker below its upper left edge, with three ripples."""
    water = paper.draw(curve(outline, True)) * inside
    paper.sheet(water, colour, lift=0, shade=.04, grain_=0)
    paper.tint(blur(shift(1 - water, 3 * scale, 9 * scale), 6 * scale) * water, deep, .55)
    middle_x, middle_y = np.mean(outline, 0)
    for x, y, long in ((-30, -8, 40), (26, 22, 32), (34, -26, 28)):
        ripple = f'M{middle_x + x} {middle_y + y}q{long / 2} {-long / 4} {long} 0t{long} 0'
        paper.tint(paper.draw(path(ripple, 5)) * water, 'E4F2F2', .6)


def seams(width, height, planks):
    """The joints of floorboards that run across, their ends staggered."""
    wide = height / planks
    along = [f'M0 {row * wide}H{width}' for row in range(1, planks)]
    ends = [f'M{x} {row * wide}v{wide}' for row in range(planks) for x in range(90 + row * 170 % 420, width, 420)]
    return ''.join(along + ends)


ART = {}  # the entries of art.json, once they are needed


def art(name):
    """A texture of the kit and its entry."""
    if not ART:
        with open(os.path.join(CONTENT, 'art.json'), encoding='utf8') as file:
            ART.update(json.load(file)['textures'])
    return Image.open(os.path.join(CONTENT, 'art', name + '.png')).convert('RGBA'), ART[name]


def shadow(name, x, y, width, paper, scale):
    """The sprite's outline laid flat, away from the lamp, pinned at the foot."""
    sprite, about = art(name)
    zoom = width * scale / sprite.width
    pivot_x, pivot_y = about['pivot']
    x, y = (x + SIDE) * scale, (y + TOP) * scale
    # From the board back to the sprite: up = away from the foot.
    back = (1 / zoom, .68 / zoom, pivot_x - (x + .68 * y) / zoom, 0, 1.3 / zoom, pivot_y - 1.3 * y / zoom)
    solid = sprite.getchannel('A').point(lambda alpha: 255 * (alpha > 200))
    laid = solid.transform((paper.w, paper.h), Image.Transform.AFFINE, back, Image.Resampling.BILINEAR)
    return blur(np.asarray(laid, np.float32) / 255, 2 * scale)


def flat(paper, kind, ink, x, y, size=60, turn=0):
    """Small cuttings that lie on the field. Their shapes are written for a size of 60 around the middle."""
    dice = np.random.RandomState(int(x * 7 + y * 13) % 2 ** 31)

    def put(shape, colour, lift=.35):
        placed = f'<g transform="translate({x} {y}) rotate({turn}) scale({size / 60})">{path(shape)}</g>'
        paper.sheet(paper.draw(placed), colour, lift=lift, grain_=0, shade=0)

    if kind == 'grass':
        for _ in range(4):
            a, b = dice.uniform(-26, 26), dice.uniform(-18, 18)
            blades = path(f'M{a - 7} {b - 9}Q{a - 3} {b - 3} {a} {b}Q{a + 1} {b - 8} {a + 3} {b - 14}M{a} {b}Q{a + 4} {b - 5} {a + 10} {b - 7}', 3)
            paper.tint(paper.draw(f'<g transform="translate({x} {y}) scale({size / 60})">{blades}</g>'), ink, .9)
    elif kind == 'flowers':
        for colour in ('F3A9B8', 'FFF4DC', 'F7C65A', 'FFF4DC')[:3 + int(x) % 2]:
            a, b = dice.uniform(-26, 26), dice.uniform(-20, 20)
            petals = [circle(round(a + 6 * math.cos(leaf * 1.257), 1), round(b + 6 * math.sin(leaf * 1.257), 1), 4.6) for leaf in range(5)]
            put(''.join(petals).replace('Z', 'Z '), colour)
            put(circle(a, b, 3.6), 'E5A03A', 0)
    elif kind == 'pebbles':
        for number in range(5):
            put(circle(dice.uniform(-28, 28), dice.uniform(-18, 18), dice.uniform(5, 11)), ('CFC4B4', 'A89C9E', 'B9ADA0')[number % 3])
    elif kind == 'leaves':
        for number in range(5):
            a, b, side = dice.uniform(-28, 28), dice.uniform(-20, 20), dice.choice([-1, 1])
            put(f'M{a - 9 * side} {b + 6}Q{a - 9 * side} {b - 7} {a + 9 * side} {b - 7}Q{a + 9 * side} {b + 6} {a - 9 * side} {b + 6}Z',
                ('D9822F', 'B8452F', 'F0B13F')[number % 3])
    elif kind == 'lilies':
        for a, b, colour in ((-22, 6, '5B8A50'), (12, -12, '6F9B4A'), (26, 14, '7DA85F')):
            put(f'M{a} {b}L{a + 13} {b - 6}A14 14 0 1 0 {a + 13} {b + 6}Z', colour)
        put('M12 -18L16 -11L24 -12L19 -6L22 1L14 -2L8 3L8 -5L1 -9L9 -11Z', 'F3A9B8')
    elif kind == 'bridge':
        put('M-62 -58H62V58H-62Z', '7A4A33', .8)
        for plank in range(-6, 6):
            put(f'M{plank * 10 + 1} -54h8.6v108h-8.6Z', 'B98A5E' if plank % 2 else 'C99A6A', .2)
        put('M-66 -62H66V-50H-66ZM-66 50H66V62H-66Z', '9C6A45', .6)
    elif kind == 'arrow':
        put('M-26 -7H6V-20L30 0L6 20V7H-26Z', 'CB4630', .4)


def camera(width, height):
    """Matrix from board units to the 1280 x 720 canvas: a slanted table."""
    corners = (0, 0), (width, 0), (width, height), (0, height)
    seen_at = (196, 112), (1084, 112), (1352, 612), (-72, 612)
    rows, values = [], []
    for (x, y), (u, v) in zip(corners, seen_at):
        rows += [[x, y, 1, 0, 0, 0, -u * x, -u * y], [0, 0, 0, x, y, 1, -v * x, -v * y]]
        values += [u, v]
    return np.append(np.linalg.solve(rows, values), 1).reshape(3, 3)


def view(board, texture):
    """How the game shows it: backdrop, table, board, then all that stands, far things first."""
    zoom, (width, height) = 2, board['size']
    cam = np.diag([zoom, zoom, 1]) @ camera(width, height)
    out = Image.new('RGBA', (1280 * zoom, 720 * zoom), '#3A2A48')

    def warp(flat_picture, to_units):
        """Lays a flat picture on the table; `to_units` leads from its pixels to board units."""
        back = np.linalg.inv(cam @ to_units)
        return flat_picture.transform(out.size, Image.Transform.PERSPECTIVE, (back / back[2, 2]).ravel()[:8], Image.Resampling.BICUBIC)

    def seen(x, y):
        """Where a point of the board lies in the picture."""
        u, v, depth = cam @ (x, y, 1)
        return np.array([u / depth, v / depth])

    for name, (x, y) in (('sun_dusk', (640, 70)), ('hill_dusk', (0, 0))):
        sheet, about = art('scenes/' + name)
        out.alpha_composite(sheet, (max(0, int(x * zoom - about['pivot'][0])), max(0, int(y * zoom - about['pivot'][1]))))
    wood = art('scenes/table')[0]
    table = Image.new('RGBA', (wood.width * 6, wood.height * 3))
    for column in range(6):
        for row in range(3):
            table.paste(wood, (column * wood.width, row * wood.height))
    unit = width / 1400 * 3200 / table.width
    out.alpha_composite(warp(table, np.array([[unit, 0, -900 * width / 1400], [0, unit, -24], [0, 0, 1]])))
    unit = (width + 2 * SIDE) / texture.width
    out.alpha_composite(warp(texture, np.array([[unit, 0, -SIDE], [0, unit, -TOP], [0, 0, 1]])))

    things = [('bases/plus', x, y, 84) for x, y in board.get('posts', [])] + [tuple(thing) for thing in board.get('stand', [])]
    for name, x, y, wide in sorted(things, key=lambda thing: thing[2]):
        picture, about = art(name)
        scale = (seen(x + 50, y)[0] - seen(x - 50, y)[0]) / 100 * wide / picture.width
        corner = seen(x, y) - np.array(about['pivot']) * scale
        layers = [(picture, corner)]
        for hung in about.get('hang', []):
            part, its = art(hung['texture'])
            layers.append((part, corner + (np.array(hung['at']) - its['pivot']) * scale))
        for layer, at in layers:
            layer = layer.resize((max(1, round(layer.width * scale)), max(1, round(layer.height * scale))), Image.Resampling.LANCZOS)
            out.paste(layer, tuple(at.round().astype(int)), layer)
    return out.convert('RGB').resize((1280, 720), Image.Resampling.BOX)


if __name__ == '__main__':
    for source in [word for word in sys.argv[1:] if not word.startswith('-')]:
        board = read_board(source)
        paper = draw(board)
        texture = paper.image()
        name = os.path.splitext(os.path.basename(source))[0]
        out = os.path.join(CONTENT, 'art', 'boards', name, 'board')
        os.makedirs(os.path.dirname(out), exist_ok=True)
        texture.quantize(256, Image.Quantize.LIBIMAGEQUANT).save(out + '.png', optimize=True)
        if '--view' in sys.argv:
            view(board, texture).save(name + '_view.jpg', quality=88)
        scale = paper.w / paper.view[2]
        print(f'{out}.png  {texture.width}x{texture.height}; the field begins at pixel {SIDE * scale:.1f}, {TOP * scale:.1f}; '
              f'1 unit = {scale:.4f} pixels')
