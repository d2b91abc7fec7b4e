"""The pictures beside the texts of the events: a land of the campaign, and what the event is about."""
import numpy as np
from PIL import Image, ImageDraw, ImageFilter

from board import art
from maps import THEMES
from paper import circle
from scenes import Scene, curve

W, H, PX = 420, 200, 1.5                # canvas units from the upper left

BANNERS = {  # land, then what stands in it: name, foot, width
    'levels': ('meadow', ('buildings/tower', 318, 154, 68), ('heroes/knight/figure', 118, 186, 104), ('props/signpost', 212, 180, 44),
               ('props/tree', 30, 150, 62)),
    'logins': ('dusk', ('buildings/playhouse', 300, 168, 170), ('buildings/lantern', 176, 164, 46), ('heroes/cat/figure', 92, 188, 100)),
    'recruiting': ('night', ('heroes/elf/figure', 86, 188, 104), ('heroes/fox/figure', 210, 180, 96), ('heroes/valkyrie/figure', 334, 188, 104)),
    'limelight': ('night', ('buildings/playhouse', 210, 166, 150), ('heroes/tiger/figure', 84, 188, 104), ('heroes/captain/figure', 336, 188, 104)),
    'spending': ('autumn', ('props/chest_gold', 300, 178, 120), ('items/gem_pile', 180, 186, 92), ('items/gem', 96, 176, 60),
                 ('props/tree_gold', 380, 140, 60)),
    'tasks': ('snow', ('buildings/mill', 322, 158, 96), ('heroes/dwarf/figure', 108, 188, 104), ('props/pine_snow', 216, 150, 52)),
    'exchange': ('meadow', ('buildings/market', 296, 170, 150), ('heroes/monkey/figure', 112, 188, 100), ('props/barrel', 192, 180, 40)),
    'festival': ('dusk', ('props/bunting', 45, 58, 330), ('props/lantern_red', 45, 96, 44), ('items/gift_gold', 210, 186, 104),
                 ('items/gift', 116, 188, 76), ('items/gift_blue', 302, 188, 76), ('props/lantern_gold', 359, 96, 44)),
    'packs': ('autumn', ('props/chest_silver', 92, 182, 96), ('props/chest_gold', 212, 186, 118), ('props/chest_wood', 334, 182, 96)),
    'daily': ('meadow', ('items/gift', 68, 176, 66), ('items/gift_blue', 160, 182, 76), ('items/gift_gold', 268, 188, 92),
              ('props/tree_pink', 374, 160, 70)),
    'custom': ('snow', ('heroes/rabbit/figure', 84, 188, 100), ('items/chest_open', 220, 188, 116), ('items/gem_bag', 336, 184, 76)),
    'deposits': ('night', ('buildings/mine', 296, 170, 170), ('items/minerals', 150, 186, 76), ('heroes/golem/figure', 72, 188, 96)),
    'reach': ('autumn', ('props/campfire', 210, 184, 60), ('heroes/ranger/figure', 96, 188, 102), ('heroes/badger/figure', 322, 188, 102),
              ('props/tent', 380, 150, 70)),
}


def put(im, name, x, y, width):
    """With its foot at x, y and its shadow on the ground, or with its upper end there and on a thread."""
    picture, about = art(name)
    f = width * PX / picture.width
    foot = np.array(about.get('pivot', (picture.width / 2, picture.height * .9))) * f
    figure = picture.resize((round(width * PX), round(picture.height * f)), Image.Resampling.LANCZOS)
    if foot[1] < figure.height / 3:
        ImageDraw.Draw(im).line([(x * PX, 0), (x * PX, y * PX)], '#F3DDB5', 3)
    corner = tuple(np.round(np.array([x, y]) * PX - foot).astype(int))
    below, at = Image.new('L', im.size), (int(corner[0] + 3 * PX), int(corner[1] + 3 * PX))
    below.paste(figure.getchannel('A'), at)
    im.paste('#1D1226', mask=below.filter(ImageFilter.GaussianBlur(2 * PX)).point(lambda a: a * .34))
    im.paste(figure, corner, figure)
    for hung in about.get('hang', []):
        part, its = art(hung['texture'])
        part = part.resize([max(1, round(side * f)) for side in part.size], Image.Resampling.LANCZOS)
        place = np.array(corner) + (np.array(hung['at']) - its['pivot']) * f
        im.paste(part, tuple(place.round().astype(int)), part)


POSTER = ('dusk', ('props/bunting', 60, 62, 450), ('props/lantern_red', 60, 96, 44), ('props/lantern_gold', 488, 96, 44),
          ('buildings/market', 292, 300, 290), ('heroes/walrus/figure', 108, 384, 142), ('heroes/monkey/figure', 462, 386, 140),
          ('items/gift_gold', 296, 392, 96), ('props/barrel', 384, 372, 50), ('props/crate', 208, 376, 56))


def scene(land, things, W, H, seed):
    """The things in a land, on a canvas of this size."""
    colours = THEMES[land][0].split()
    dice, part = np.random.RandomState(seed), H / 200
    s = Scene(0, 0, W, H, px=PX).lay(f'M-9 -9H{W + 9}V{H + 9}H-9Z', colours[0], 0, 0)
    centre = dice.uniform(120, 300)
    for radius, colour in zip((120, 82, 46), colours[1:4]):
        s.lay(circle(centre, 84 * part, radius * part), colour, .45, .5)
    crest = lambda y, rise: curve([(x, y + rise * dice.uniform(.3, 1) * (-1) ** i) for i, x in enumerate(range(-70, W + 140, 70))])
    s.lay(crest(22 * part, 12) + 'V-40H-70Z', colours[4])
    for (y, rise), colour in zip(((96, 16), (122, 10), (146, 7)), colours[6:9]):
        s.lay(crest(y * part, rise * part) + f'V{H + 40}H-70Z', colour)
    im = s.image().convert('RGB')
    for thing in things:
        put(im, *thing)
    return im.convert('RGBA')


def banner(save, name):
    land, *things = BANNERS[name]
    save('banners/banner_' + name, scene(land, things, W, H, len(name) * 7 + len(things)), unit=PX)


def poster(save):
    land, *things = POSTER
    save('postcards/poster_friends', scene(land, things, 570, 412, 5), unit=PX)


def picture(name):
    return lambda save: banner(save, name)


ALL = [picture(name) for name in BANNERS] + [poster]
