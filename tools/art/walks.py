"""The maps on which a marker walks: the mystery land with the layout of its points, the labyrinth's layers and the treasure coast.
Positions are canvas pixels from the middle of the map, y upwards, as in layouts."""
import json
import os

import numpy as np

from maps import PX, THEMES, along, flip, stand
from paper import CONTENT, path, shift
from scenes import Scene, curve

POINTS = [  # of the mystery land, by their numbers from 1
    (-850, -330), (-735, -385), (-605, -365), (-515, -275), (-590, -175), (-715, -115), (-765, 0), (-665, 90), (-525, 110),
    (-405, 175), (-270, 200), (-135, 165), (-20, 115),
    (-430, 5), (-330, -85), (-360, -215), (-255, -325), (-115, -340), (-15, -245),
    (75, -5), (200, -40), (305, -140),
    (420, -45), (495, 65), (480, 185), (600, 235), (725, 140),
    (325, -275), (435, -365), (575, -375), (700, -295), (760, -165),
    (790, -25), (885, 75), (870, 200)]
WAYS = [(*range(1, 14), 20, 21, 22, *range(23, 28), 33, 34, 35), (9, *range(14, 20), 20), (22, *range(28, 33), 33)]

# picture: theme, width, height, how much of it is sky, ways, landmarks
MAPS = {
    'mystery_land': ('dusk', 2000, 1200, 250, [[POINTS[each - 1] for each in way] for way in WAYS],
                     [('buildings/gate', 870, 250, 190), ('buildings/inn', -880, -230, 130), ('buildings/shrine', -120, 10, 150),
                      ('buildings/tower', 590, -60, 80), ('buildings/cave', 320, 260, 190), ('buildings/statue', 580, -230, 90),
                      ('buildings/mill', -560, 250, 130), ('buildings/observatory', -560, -30, 100), ('props/campfire', -240, -190, 46),
                      ('props/tent', -150, -200, 90), ('props/well', 130, -260, 60), ('props/signpost', -590, 60, 50),
                      ('props/mushrooms', 250, 20, 30), ('props/mushrooms', -660, -290, 30), ('props/mushrooms', 690, -60, 30)]),
    'treasure_coast': ('coast', 2200, 560, 66, [], [
        ('props/tent', -985, 90, 110), ('props/campfire', -900, 55, 46), ('props/barrel', -1040, -110, 36), ('props/crate', -995, -130, 44),
        ('props/signpost', -895, -205, 54), ('props/tuft', -1020, -215, 40), ('buildings/cave', 985, 90, 190), ('props/stones', 1010, -150, 80),
        ('props/tuft', 940, -200, 40)]),
    'labyrinth_1': ('autumn', 2200, 760, 0, [], []),
    'labyrinth_2': ('snow', 2200, 760, 0, [], []),
    'labyrinth_3': ('dusk', 2200, 760, 0, [], []),
}


def ground(colours, w, h, sky, ways, dice):
    air, hills, (verge, road, side, _) = colours[:6], colours[6:11], colours[11:]
    s = Scene(-w / 2, -h / 2, w, h, px=PX).lay(f'M{-w} {-h}H{w}V{h}H{-w}Z', air[0] if sky else hills[0], 0, 0)

    def wavy(y, rise, gap):
        return curve([(x, round(-y + rise * dice.uniform(.4, 1) * (-1) ** i)) for i, x in enumerate(range(-w // 2 - gap, w // 2 + 2 * gap, gap))])
    if sky:
        s.lay(wavy(h / 2 - 120, 24, 330) + f'V{-h}H{-w}Z', air[4]).lay(wavy(h / 2 - 50, 20, 260) + f'V{-h}H{-w}Z', air[5])
    top = h / 2 - sky
    for i, colour in enumerate(hills[0 if sky else 1:]):
        s.lay(wavy(top - i * (h - sky) / 5 + 20 * (not i), 34 - 4 * i, 170 + 40 * i) + f'V{h}H{-w}Z', colour)
    lines = [curve(flip(way)) for way in ways]
    for line in lines:
        s.lay(line, verge, .2, .3, stroke=58)
    for line in lines:
        s.sheet(shift(s.draw(path(line, 42)), 0, 5 * PX), side, lift=.5, edge=.3, grain_=0)
    for line in lines:
        s.lay(line, road, 0, stroke=42)
    return s.image()


def grown(names, w, h, sky, ways, landmarks, dice):
    """What grows beside the ways. The labyrinth has it at its edges only, around the cells."""
    taken = [(x, y, 50) for way in ways for x, y in along(way)] + [(x, y + width * .3, width * .62) for _, x, y, width in landmarks]
    things = []
    for words, tries, width in ((names[0], 700, 70), (names[1], 700, 42)):
        for _ in range(tries):
            x, y = dice.uniform(-w / 2, w / 2), dice.uniform(-h / 2, h / 2 - sky - 40)
            size = width * dice.uniform(.85, 1.15)
            height = size * (1.3 if words is names[0] else .5)
            if not ways and -h / 2 + 60 < y + height and y < h / 2 - 100:
                continue
            if all(np.hypot(x - a, y + rise - b) > r + size * .15 for a, b, r in taken for rise in (0, height * .7)):
                things.append(('props/' + dice.choice(words), x, y, size))
                taken.append((x, y + height * .2, size * (.55 if words is names[0] else 1.2)))
    return things


def write_points():
    points = [{'piece': 'MysteryLandPoint', 'name': f'point {number}', 'pos': list(at), 'pointId': number}
              for number, at in enumerate(POINTS, 1)]
    with open(os.path.join(CONTENT, 'panels', 'mystery_land', 'MysteryLandPoints.json'), 'w', encoding='utf8') as f:
        f.write('{"note": "Written by tools/art/walks.py.", "name": "points", "children": [\n  %s]}\n' % ',\n  '.join(map(json.dumps, points)))


def board(save, picture):
    theme, w, h, sky, ways, landmarks = MAPS[picture]
    colours, tall, low = (each.split() for each in THEMES[theme])
    dice = np.random.RandomState(len(picture) + len(theme))
    im = ground(colours, w, h, sky, ways, dice).convert('RGB')
    on_coast = sky and not ways  # its cells leave no room beside the sea
    strewn = [] if on_coast else grown((tall, low), w, h, sky, ways, landmarks, dice)
    for thing in sorted(landmarks + strewn, key=lambda thing: -thing[2]):
        stand(im, *thing)
    save('maps/' + picture, im.convert('RGBA'), unit=PX)
    if ways:
        write_points()


ALL = tuple((lambda save, picture=picture: board(save, picture)) for picture in MAPS)
