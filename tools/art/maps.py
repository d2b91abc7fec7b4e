"""The campaign's maps: a landscape with its road, a postcard of it, and the layout that marks its stages. Also the lands of the
alliance war, seen from above and from near.
Positions are canvas pixels from the middle of the screen, y upwards, as in layouts."""
import csv
import json
import os

import numpy as np
from PIL import Image, ImageFilter

from battlefields import DASH_BLOCK, HERE, RIBBON_WIDTH, SIDE, TOP, read_board
from board import DASH, DASH_INK, DASH_WIDTH, art, canvas, dashes, road_side
from paper import CONTENT, Paper, blur, circle, path, shift
from props import blob
from scenes import Scene, curve

W, H, PX = 1680, 1000, 1.2              # covers 21:9 and 4:3
HORIZON = 175

THEMES = {  # sky, sun's rings (3), sky strips (2), hills from far to near (5), verge, road, its side, pond; what grows
    'meadow': ('F6DCAA F8E4B8 FAEAC6 FEF3D8 98BFB2 639AA0 A9BFA2 8FAE86 A3B873 8DAA5C 779B54 7B9A4E EFD8A8 B8935C 5E93A8',
               'tree tree_light pine tree_light pine_blue tree_pink', 'bush flowers_white tuft flowers_pink bush_berry tuft'),
    'autumn': ('F3C98E F5D39C F8DFB0 FCEBC8 D99A72 B8705E C98F6A B98352 DDBA74 D0A65A BC8F4C B58C46 F7E9C8 B8935C 4F8A8C',
               'tree_gold tree_red tree_gold pine tree_red', 'mushrooms stump flowers_red tuft bush_berry stones'),
    'snow': ('DCE4E6 E6E9E4 F0EEE2 FBF5E2 A9C0CE 7F9DB6 9DB2C2 B9CBD3 E8EEEB DAE5E5 C6D7DA B4C8CE E3CFA8 A98F6A 6FA6C4',
             'pine_snow pine_snow pine_blue pine_snow tree_blue', 'rock stones stump stones'),
    'dusk': ('8C6066 A87468 CE9568 F0BE78 66475F 4B3655 6A5474 5F6478 7C8A6C 6A7F60 587056 546A50 DCC09A 9C7C60 4A6E92',
             'pine_plum tree_blue pine tree_red pine_blue', 'bush_dark stones flowers_blue rock tuft'),
    'coast': ('5E93A8 5E93A8 5E93A8 5E93A8 B9DAD2 6FA6B4 DDBE86 E9CF9B E5C88F E0C084 DAB87A EFD8A8 D9BE8C B8935C 5E93A8',
              'tree_light tree_light tree tree_gold', 'stones tuft flowers_pink reeds rock tuft'),
    'night': ('3B2B52 4A3560 6A4670 E8D2A0 2E2244 241830 4B3A62 3F4060 46526A 3C4A5E 323F52 303A4E A8909A 6E5868 5A3A7E',
              'pine_plum pine_plum tree_blue pine_blue', 'mushrooms rock stump stones bush_dark'),
}

WINDING = [(-505, -115), (-455, 45), (-265, 85), (-255, -80), (-60, -125), (-10, 35), (165, 100), (205, -60), (395, -120),
           (405, 45)]
ROLLING = [(-500, 55), (-440, -105), (-240, -120), (-225, 45), (-35, 100), (15, -60), (185, -130), (385, -95), (245, 45),
           (410, 60)]
THREE_LAIRS = [(-390, -70), (-10, 10), (380, -60)]

MAPS = {  # picture: layout, theme, stages, pond, landmarks
    'lantern_meadow': ('FbLevel 101', 'meadow', WINDING, (-115, 110, 62, 24),
                       [('buildings/inn', -572, 42, 112), ('buildings/cave', 425, 120, 178), ('props/well', 85, -70, 50),
                        ('props/signpost', -385, -135, 48), ('props/fence', 285, 85, 70)]),
    'autumn_mill': ('FbLevel 102', 'autumn', ROLLING, (-105, -150, 56, 22),
                    [('buildings/mill', 115, 110, 130), ('buildings/gate', 425, 120, 170), ('props/barrel', 178, 108, 28),
                     ('props/fence', -360, 60, 76), ('props/tent', -350, 120, 84)]),
    'snow_pass': ('FbLevel 103', 'snow', WINDING, (-115, 110, 62, 24),
                  [('buildings/observatory', -572, 42, 104), ('buildings/mine', 425, 120, 178),
                   ('buildings/tower', 305, 135, 62), ('props/tent', 88, -75, 70), ('props/signpost', -385, -135, 48)]),
    'elite_1': ('FbLevelSpecial 1', 'dusk', THREE_LAIRS, (0, -150, 110, 30),
                [('buildings/cave', -470, 20, 190), ('buildings/mill', 130, 90, 150), ('buildings/gate', 470, 30, 210),
                 ('props/tent', -220, 70, 90), ('props/campfire', -155, 58, 42)]),
    'nightmare_1': ('FbLevelNightmare 1', 'night', THREE_LAIRS, (0, -150, 110, 30),
                    [('buildings/shrine', -490, 20, 150), ('buildings/tower', 130, 80, 96), ('buildings/cave', 470, 30, 220),
                     ('buildings/statue', -200, 70, 90)]),
}


def flip(points):
    return [(x, -y) for x, y in points]


def road_of(stages):
    """From beyond the left edge, through every stage."""
    x, y = stages[0]
    return [(-W // 2 - 40, y - 70), (x - 190, y - 45), *stages]


def along(points, steps=12):
    """Points of the same line that `curve` draws."""
    p = np.array([points[0], *points, points[-1]], float)
    t = np.linspace(0, 1, steps)[:, None]
    return np.concatenate([(2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3) / 2
                           for a, b, c, d in zip(p, p[1:], p[2:], p[3:])])


def way_home(stages, landmarks):
    """From the last stage to the door that is nearest to it."""
    x, y = stages[-1]
    _, door, foot, _ = min((each for each in landmarks if each[0].startswith('buildings/')), key=lambda each: np.hypot(each[1] - x, each[2] - y))
    return [(door, foot + 6)]


FRONT_POND = (330, -305, 120, 34)


def ground(colours, line, ponds, dice):
    sky, *rings, strip1, strip2 = colours[:6]
    hills, (verge, road, side, water) = colours[6:11], colours[11:]
    s = Scene(-W / 2, -H / 2, W, H, px=PX).lay(f'M{-W} {-H}H{W}V{H}H{-W}Z', sky, 0, 0)
    wavy = lambda y, rise, gap: curve([(x, round(-y + rise * dice.uniform(.4, 1) * (-1) ** i))
                                       for i, x in enumerate(range(-W // 2 - gap, W // 2 + 2 * gap, gap))])
    for radius, colour in zip((260, 175, 100), rings):
        s.lay(circle(120, -HORIZON - 65, radius), colour, .45, .5)
    s.lay(wavy(345, 22, 260) + f'V{-H}H{-W}Z', strip1).lay(wavy(410, 24, 330) + f'V{-H}H{-W}Z', strip2)
    for (y, rise, gap), colour in zip(((HORIZON + 62, 40, 120), (HORIZON + 22, 20, 170), (HORIZON - 8, 12, 260), (10, 22, 280),
                                       (-165, 20, 300)), hills):
        s.lay(wavy(y, rise, gap) + f'V{H}H{-W}Z', colour)
    for x, y, rx, ry in ponds:
        m = s.draw(blob(x, -y, rx, ry, 9, 3))
        s.sheet(m, water, lift=0, grain_=0).tint(blur(shift(1 - m, 2, 7), 4) * m, '1C2A48', .5)
        s.tint(s.draw(path(f'M{x - 30} {2 - y}q9 -5 18 0t18 0M{x + 4} {11 - y}q7 -4 14 0t14 0', 2.5)) * m, 'E4F2F2', .7)
    line = curve(flip(line))
    s.lay(line, verge, .2, .3, stroke=58)
    s.sheet(shift(s.draw(path(line, 42)), 0, 5 * PX), side, lift=.5, edge=.3, grain_=0)
    s.lay(line, road, 0, stroke=42)
    return s.image()


def stand(im, name, x, y, width):
    """A picture of the kit with its shadow; its foot is at x, y."""
    picture, about = art(name)
    f = width * PX / picture.width
    scaled = lambda p: p.resize((round(p.width * f), round(p.height * f)), Image.Resampling.LANCZOS)
    foot = np.array([x * PX + im.width / 2, im.height / 2 - y * PX])
    corner = foot - np.array(about['pivot']) * f
    figure, layer = scaled(picture), Image.new('L', im.size)
    layer.paste(figure.getchannel('A'), tuple(corner.round().astype(int)))
    flat = layer.transform(im.size, Image.Transform.AFFINE, (1, 1.9, -1.9 * foot[1], 0, 3.2, -2.2 * foot[1]),
                           Image.Resampling.BILINEAR)
    im.paste('#1D1226', mask=flat.filter(ImageFilter.BoxBlur(1)).point(lambda a: a * .22))
    im.paste(figure, tuple(corner.round().astype(int)), figure)
    for hung in about.get('hang', []):
        part, its = art(hung['texture'])
        at = corner + (np.array(hung['at']) - its['pivot']) * f
        im.paste(scaled(part), tuple(at.round().astype(int)), scaled(part))


def room_of(stages, pond, landmarks):
    """Circles in which nothing grows, since it would hide the road or a stage."""
    taken = [(x, y, 44) for x, y in along(road_of(stages))] + [(x + dx, y, 72) for x, y in stages for dx in (-35, 35)]
    taken += [(pond[0] + dx, pond[1], pond[3] + 16) for dx in range(-pond[2], pond[2], 16)] + [(330 + dx, -305, 50) for dx in (-80, 0, 80)]
    taken += [(x, 215, 45) for x in range(-600, -100, 50)]  # where the stars and the next prize would cut the trees
    return taken + [(x, y + width * .3, width * .6) for _, x, y, width in landmarks]


def scatter(tall, low, taken, dice):
    """Woods at the edges, and small things between the bends."""
    things = []
    for names, tries, width in ((tall, 330, 66), (low, 420, 40)):
        for _ in range(tries):
            x, y = dice.uniform(-W / 2, W / 2), dice.uniform(-H / 2, HORIZON - 5)
            size = width * dice.uniform(.85, 1.15) * (1 - y / 700)
            height = size * (1.3 if names is tall else .5)
            among_stages = abs(x) < 540 and -215 < y < 130
            if names is tall and among_stages and dice.rand() < .5:
                continue
            if all(np.hypot(x - a, y + rise - b) > r + size * .15 for a, b, r in taken for rise in (0, height * .7)):
                things.append(('props/' + dice.choice(names), x, y, size))
                taken.append((x, y + height * .2, size * (.5 if names is tall else 1.3)))
    return things


def write_layout(layout, picture, stages):
    marks = [{'name': f'mark {number}', 'pos': list(at), 'components': [{'type': 'FbLevelItemMark', 'itemID': number}]}
             for number, at in enumerate(stages, 1)]
    land = {'piece': 'Scenery', 'name': 'land', 'sprite2D': 'maps/' + picture, 'width': W, 'height': H}
    folder = os.path.join(CONTENT, 'panels', 'maps', picture)
    os.makedirs(folder, exist_ok=True)
    with open(os.path.join(folder, layout + '.json'), 'w', encoding='utf8') as f:
        f.write('{"note": "Written by tools/art/maps.py.", "name": "%s", "components": [{"type": "FbLevelMark"}], "children": [\n  %s]}\n'
                % (layout, ',\n  '.join(map(json.dumps, [land, *marks]))))


def landscape(save, picture):
    layout, theme, stages, pond, landmarks = MAPS[picture]
    colours, tall, low = (each.split() for each in THEMES[theme])
    dice = np.random.RandomState(len(picture) + len(theme))
    im = ground(colours, road_of(stages) + way_home(stages, landmarks), (pond, FRONT_POND), dice).convert('RGB')
    for thing in sorted(landmarks + scatter(tall, low, room_of(stages, pond, landmarks), dice), key=lambda thing: -thing[2]):
        stand(im, *thing)
    save('maps/' + picture, im.convert('RGBA'), unit=PX)
    if theme in ('meadow', 'autumn', 'snow'):
        postcard(save, picture, im, (46, -370) if theme == 'autumn' else (20, -360))   # not where another bend begins
    write_layout(layout, picture, stages)


def first_evening(save):
    """The postcard of the story's first words."""
    s = Scene(-W / 2, -H / 2, W, H, px=PX).lay(f'M{-W} {-H}H{W}V{H}H{-W}Z', '3B2747', 0, 0)
    for radius, colour in ((330, '573A57'), (255, '7E5262'), (180, 'B57663'), (110, 'F0BA72')):
        s.lay(circle(50, -70, radius), colour, .45, .5)
    for colour, *hill in (('4A3A68', (-400, -20), (-180, 10), (60, -30), (300, 5), (500, -20)),
                          ('54703F', (-400, 60), (-150, 40), (120, 75), (400, 45))):
        s.lay(curve(hill) + f'V{H}H-400Z', colour)
    im = s.image().convert('RGB')
    light = Image.new('L', im.size)
    light.paste(130, [round(v * PX) for v in (W / 2 + 60, H / 2 - 40, W / 2 + 180, H / 2 + 110)])
    im.paste('#FFC978', mask=light.filter(ImageFilter.GaussianBlur(55)))
    for thing in (('props/pine_plum', -245, -55, 70), ('buildings/playhouse', -95, -90, 230),
                  ('buildings/lantern', 122, -125, 120), ('heroes/wizard/figure', 222, -165, 96), ('heroes/tiger/figure', 18, -170, 92)):
        stand(im, *thing)
    postcard(save, 'first_evening', im, (-290, -210))


WAR_LANDS = [  # of the alliance war: the place, how far it reaches, its paper, what grows there
    ((-60, 90), (215, 190), '7A6590', 'pine_plum tree_blue'), ((-450, -130), (235, 170), '6F8A68', 'tree pine_blue'),
    ((330, -140), (230, 165), 'DDBA74', 'tree_gold tree_red'), ((-800, 100), (215, 190), 'D3E0E4', 'pine_snow pine_blue'),
    ((740, 100), (225, 190), '9DBA66', 'tree_light tree_pink')]


MIDDLE_LAND = WAR_LANDS[0][0]


def alliance_lands(save):
    """An island of five lands, seen from above like a map on a table."""
    w, h, dice = 2120, 800, np.random.RandomState(5)
    coast = np.array([(-1000, 0), (-950, -260), (-640, -335), (-200, -300), (250, -335), (700, -325), (960, -240), (1000, 20),
                      (910, 260), (520, 330), (80, 300), (-420, 335), (-850, 270)])
    s = Scene(-w / 2, -h / 2, w, h, px=PX).lay(f'M{-w} {-h}H{w}V{h}H{-w}Z', '5E93A8', 0, 0)
    for size, colour in ((1.06, '74A7B6'), (1.02, 'F3DFB4'), (.985, 'E4CD9A')):
        s.lay(curve((coast * size).round().astype(int).tolist(), True), colour, .5, .6)
    for seed, ((x, y), (rx, ry), colour, _) in enumerate(WAR_LANDS):
        s.lay(blob(x, -y, rx, ry, 12, seed), colour, .8, .8)
    spots = [place for place, *_ in WAR_LANDS]
    for (x, y), (X, Y) in ((spots[a], spots[b]) for a, b in ((0, 1), (0, 2), (1, 3), (2, 4), (0, 3), (0, 4))):
        road = curve([(x, -y), ((x + X) / 2, 22 - (y + Y) / 2), (X, -Y)])
        s.lay(road, 'B8935C', .2, .3, stroke=30).lay(road, 'F1DDB0', 0, stroke=22)
    im, things = s.image().convert('RGB'), []
    for (x, y), (rx, ry), _, trees in WAR_LANDS:
        for turn in np.concatenate([np.linspace(.55, 2.6, 7), np.linspace(3.7, 5.75, 7)]):
            far, size, tree = dice.uniform(.72, .9), dice.uniform(40, 58), dice.choice(trees.split())
            if (x, y) == MIDDLE_LAND and turn > 4 and turn < 5.45:
                continue  # there a clock tells when it opens
            things.append(('props/' + tree, x + rx * far * np.cos(turn), y + ry * far * np.sin(turn), size))
    for thing in sorted(things, key=lambda thing: -thing[2]):
        stand(im, *thing)
    save('maps/alliance_lands', im.convert('RGBA'), unit=PX)


def forts():
    """Where they stand in their lands, on any page."""
    with open(os.path.join(CONTENT, 'tables', 'cross_alliance', 'crossAllianceCityNumTemplateVO.csv'), encoding='utf8') as f:
        return {place for page in csv.DictReader(f) for place in zip(*(map(int, page[axis].split(',')) for axis in ('cityX', 'cityY')))}


def war_land(save, theme):
    """A land of the alliance war. Its forts and their names come later, so nothing else stands there."""
    colours, tall, low = (each.split() for each in THEMES[theme])
    dice = np.random.RandomState(len(theme))
    road = [(x, 24 + 10 * (-1) ** i) for i, x in enumerate(range(-W // 2 - 40, W // 2 + 280, 240))]
    taken = [(x, y, 40) for x, y in along(road)]
    taken += [(x + dx, y + dy, 66) for x, y in forts() for dx in (-45, 45) for dy in (-75, 0, 60)]
    im = ground(colours, road, (), dice).convert('RGB')
    for thing in sorted(scatter(tall, low, taken, dice), key=lambda thing: -thing[2]):
        stand(im, *thing)
    save('maps/war_' + theme, im.convert('RGBA'), unit=PX)


def postcard(save, name, im, corner):
    x, y = corner[0] + W / 2, corner[1] + H / 2
    view = [round(v * PX) for v in (x, y, x + 580, y + 420)]
    save('postcards/card_' + name, im.crop(view).resize((640, 463), Image.Resampling.LANCZOS).convert('RGBA'))


def small_board(save, name):
    """A battlefield as it is shown before its fight, with all that stands on it."""
    board = read_board(HERE / 'boards' / f'{name}.json')
    im = Image.open(os.path.join(CONTENT, 'art', 'boards', name, 'board.png')).convert('RGBA')
    if 'ribbon' in board:
        paper, _ = canvas(board)
        im.alpha_composite(paper.under(dashes(paper, board), road_side(board), DASH_INK).image())
    above = 130    # pixels for the trees at its far edge
    im = im.transform((im.width, im.height + above), Image.Transform.AFFINE, (1, 0, 0, 0, 1, -above))
    unit = im.width / (board['size'][0] + 2 * SIDE)
    for thing, x, y, width in sorted(board['stand'], key=lambda each: each[2]):
        picture, about = art(thing)
        f = width * unit / picture.width
        layer = picture.resize((round(picture.width * f), round(picture.height * f)), Image.Resampling.LANCZOS)
        at = np.array([(x + SIDE) * unit, (y + TOP) * unit + above]) - np.array(about['pivot']) * f
        im.paste(layer, tuple(at.round().astype(int)), layer)
    save('postcards/board_' + name, im.resize((640, round(im.height * 640 / im.width)), Image.Resampling.LANCZOS))


def road_dashes(save):
    """A dash and the gap behind it, for the ribbons that the game lays along roads."""
    for name in SMALL_BOARDS:
        board = read_board(HERE / 'boards' / f'{name}.json')
        if 'ribbon' in board:
            paper = Paper(DASH_BLOCK * 8, RIBBON_WIDTH * 8, 1, (0, -RIBBON_WIDTH / 2, DASH_BLOCK, RIBBON_WIDTH))
            dash = paper.draw(path(f'M2 0h{DASH}', DASH_WIDTH))
            save(f'roads/dashes_{board["theme"]}', paper.under(dash, road_side(board), DASH_INK).image(4), exact=True)


def cloud_bank(save):
    """Half of the wipe between two maps: it stretches at its left."""
    s = Scene(0, 0, 320, H, px=1)
    for edge, off, colour in ((250, 0, 'E9CFA6'), (190, 60, 'F3DDB5'), (120, 20, 'FFF4DC')):
        s.lay(f'M-20 {-off - 20}H{edge}' + 'a62 70 0 0 1 0 125' * 10 + 'H-20Z', colour, shade=0)
    s.drop(3, 4, 4, .4)
    save('wipes/cloud_bank', s.image(), unit=1, border=[0, 300, 0, 4])


SMALL_BOARDS = 'toad_pond', 'autumn_mill', 'snow_pass', 'harvest_hill', 'thorn_hollow', 'glacier', 'night_ridge'    # of the labyrinth
ALL = (cloud_bank, road_dashes, first_evening, alliance_lands) + tuple(
    (lambda save, picture=picture: landscape(save, picture)) for picture in MAPS) + tuple(
    (lambda save, theme=theme: war_land(save, theme)) for theme in ('night', 'dusk', 'autumn', 'snow', 'meadow')) + tuple(
    (lambda save, name=name: small_board(save, name)) for name in SMALL_BOARDS)
