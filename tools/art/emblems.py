"""What a screen is about, drawn for a large place: trophies, boxes, a dice cup, a red envelope, the parts of an airship.
Each folder belongs to one screen or one mode, whose atlas goes with it."""
from buildings import GOLD, Stand, poly, rect
from paper import circle
from pictures import item

TROPHIES = (('medal', 'ribbon-medal', ('F0B13F', 'D14A34'), '3A2A38'), ('swords', 'crossed-swords', ('B9C2C9', 'D14A34'), '3A2A38'),
    ('crown', 'jewel-crown', ('F0B13F', 'D14A34'), '8A5518'), ('cup', 'trophy-cup', ('F0B13F',), '8A5518'),
    ('egg', 'easter-egg', ('FFF4DC', 'E0708A', '4F97D0'), '3A2A38'))
# The ranks of the ladder from the stagehand up: outline, its colours, the shield's.
RUNGS = (('flat-hammer', ('8A5A3C', 'B9C2C9'), 'CFC6B4'), ('lantern-flame', ('F7C65A', 'FFF4DC'), '5B9A4C'), ('duality-mask', ('FFF4DC', 'F0B13F'), '3E7FBF'),
    ('drama-masks', ('FFF4DC', 'F7C65A'), '8757B3'), ('lyre', ('F7C65A', 'FFF4DC'), 'C93A36'), ('top-hat', ('3A2A38', 'D14A34'), 'E3B420'),
    ('round-star', ('FFF4DC',), 'E4842B'), ('jewel-crown', ('F7C65A', 'D14A34'), '5D4270'))
CHESTS = (('silver', 'B9C2C9', '5E5A66'), ('gold', 'F0B13F', 'D14A34'), ('violet', '9163BE', 'F0B13F'))
GIFTS = (('paper', '4F97D0', 'FFF4DC'), ('ribbon', 'D14A34', 'F0B13F'))


def trophies(save):
    for name, icon, colours, below in TROPHIES:
        item('trophies/' + name, icon, colours, below, save, size=320)


def rungs(save):
    for number, (icon, colours, shield) in enumerate(RUNGS, 1):
        item(f'rungs/rung_{number}', icon, colours, '3A2A38', shield, save, size=256)


class Box(Stand):
    folder, rim_width = 'gift_boxes/', 3.2

    def __init__(self):
        super().__init__(150, 150)


def boxes(save):
    """Closed and open ones on the same canvas, so that a box stays where it is when it opens."""
    for name, colour, band in CHESTS:
        for opened in (False, True):
            b = Box()
            if opened:
                b.lay('M18 66V40Q18 12 46 12H104Q132 12 132 40V66Z', colour, .6).lay('M30 66V44Q30 24 50 24H100Q120 24 120 44V66Z', '3A2A38', 0)
                b.lay(''.join(circle(x, y, 13) for x, y in ((42, 66), (64, 58), (87, 57), (108, 66), (75, 68))), 'F7C65A', .5)
                for x, y in ((52, 60), (98, 60)):
                    b.lay(poly((x, y - 13), (x + 11, y), (x, y + 13), (x - 11, y)), '7CC4F0', .4)
            else:
                b.lay('M18 72V48Q18 20 46 20H104Q132 20 132 48V72Z', colour).lay('M30 72V46Q30 24 44 20.5H54Q44 28 44 46V72ZM120 72V46Q120 24 106 20.5H96Q106 28 106 46V72Z', band, .4)
            b.lay(rect(14, 70, 122, 70), colour).lay(rect(28, 70, 16, 70) + rect(106, 70, 16, 70), band, .4).lay(
                rect(12, 68, 126, 12) + rect(12, 130, 126, 12), band, .5)
            b.lay('M60 62H90V88Q90 100 75 100Q60 100 60 88Z', GOLD if band != GOLD else 'FFF4DC', .6).lay(circle(75, 78, 5) + rect(73, 78, 4, 12), '3A2A38', 0)
            b.done(save, name + '_open' * opened)
    for name, colour, band in GIFTS:
        for opened in (False, True):
            b = Box()
            if opened:
                b.lay(rect(26, 56, 98, 20), '3A2A38').lay(poly((26, 60), (4, 34), (52, 34), (62, 60)), colour, .6).lay(poly((124, 60), (146, 34), (98, 34), (88, 60)), colour, .6)
                for x, y, c in ((52, 40, 'F7C65A'), (76, 22, '7CC4F0'), (99, 42, 'E0708A'), (75, 54, 'F7C65A')):
                    b.lay(poly((x, y - 14), (x + 12, y), (x, y + 14), (x - 12, y)), c, .5)
            b.lay(rect(24, 60, 102, 80), colour).lay(rect(64, 60, 22, 80), band, .4)
            if not opened:
                b.lay(rect(16, 46, 118, 26), colour).lay(rect(64, 46, 22, 26), band, .4)
                b.lay('M75 46C50 44 32 32 40 18C50 6 70 22 75 46ZM75 46C100 44 118 32 110 18C100 6 80 22 75 46Z', band, .6).lay(
                    'M70 40C58 38 48 32 50 26C54 22 64 28 70 40ZM80 40C92 38 102 32 100 26C96 22 86 28 80 40Z', '3A2A38', 0).lay(circle(75, 44, 8), band, .4)
            b.done(save, name + '_open' * opened)


class Thing(Stand):
    rim_width = 3.2

    def __init__(self, folder, w, h, k=1.4):
        self.folder = folder + '/'
        super().__init__(w, h, k=k)

    def lay_turned(self, d, degrees, colour):
        """A sheet that is turned around the middle."""
        x, y = self.foot[0], (self.foot[1] + 4) / 2
        self.sheet(self.draw(f'<path transform="rotate({degrees} {x} {y})" d="{d}"/>'), colour, lift=.5)


def dice_cup(save):
    """Upside down on the table, as one lifts it."""
    b = Thing('club_dice', 130, 160, 2).lay('M28 8H102L122 148Q65 162 8 148Z', '9C5A38').lay('M9.5 138L8 148Q65 162 122 148L120.5 138Q65 152 9.5 138Z', GOLD, .4)
    b.lay('M27 16L26 24Q65 32 104 24L103 16Q65 24 27 16Z', GOLD, .4).lay('M36 36L24 134M94 36L106 134', 'C98F4A', 0, stroke=3)
    b.lay(rect(43, 62, 44, 44), 'FFF4DC', .5)
    b.lay(''.join(circle(x, y, 4.6) for x in (54, 76) for y in (72, 84, 96)), 'C4452F', 0).done(save, 'cup')


def envelope(save):
    b = Thing('red_packets', 120, 156).lay(rect(8, 6, 104, 144), 'C4452F').lay('M8 6H112V48Q60 84 8 48Z', 'D8573F', .7)
    b.lay('M8 48Q60 84 112 48', GOLD, 0, stroke=3).lay(circle(60, 66, 21), GOLD, .6).lay(circle(60, 66, 16), 'F7D36A', 0)
    b.lay(poly((60, 53), (72, 66), (60, 79), (48, 66)), 'C4452F', .2)
    b.lay('M24 130H96M36 138H84', GOLD, 0, stroke=3).done(save, 'envelope')


def pot(save):
    """It catches what falls from the money tree."""
    b = Thing('money_tree', 120, 110, 1.4).lay('M22 18H98L94 30Q122 56 100 92Q60 108 20 92Q-2 56 26 30Z', 'B5633A')
    b.lay('M20 14Q60 26 100 14L97 34Q60 44 23 34Z', 'D07F4C', .5).lay('M28 16Q60 25 92 16Q60 6 28 16Z', '3A2A38', 0)
    b.lay('M11 62Q60 78 109 62L108 72Q60 88 12 72Z', GOLD, .4)
    gem(b, 60, 68, 20)
    b.done(save, 'pot')


def airship_parts(save):
    """As large as the pictures of items, beside which they stand."""
    b = Thing('airship_parts', 70, 70, 1.9).lay(poly((6, 66), (14, 48), (56, 48), (64, 66)), '8A5A3C')
    b.lay('M30 16C20 8 28 2 32 -5C36 2 48 4 42 16Z', 'E8842C', .3).lay('M33 16C30 11 33 8 35 4C37 8 41 10 38 16Z', 'F7D36A', 0)
    b.lay('M14 22H56L50 52Q35 62 20 52Z', '5E5A66', .6).lay(rect(10, 14, 50, 11), 'B9C2C9', .4).lay(circle(35, 40, 8), GOLD, .4).done(save, 'mortar')
    b = Thing('airship_parts', 70, 70, 1.9)
    for turn in (0, 120, 240):
        b.lay_turned('M35 35C22 28 20 10 30 3C42 0 50 14 35 35Z', turn, '4F97D0')
    b.lay(circle(35, 35, 9), GOLD, .5).lay(circle(35, 35, 3.5), '3A2A38', 0).done(save, 'propeller')


def gem(b, x, y, r, colours=('4F97D0', '8FD0F2')):
    b.lay(poly((x - r, y - r * .3), (x - r * .55, y - r * .8), (x + r * .55, y - r * .8), (x + r, y - r * .3), (x, y + r)), colours[0], .5)
    b.lay(poly((x - r * .45, y - r * .3), (x - r * .2, y - r * .8), (x + r * .2, y - r * .8), (x + r * .45, y - r * .3), (x, y + r * .9)), colours[1], 0)


def gem_pile(save):
    """The icon of many gems."""
    b = Thing('items', 84, 84, 1.6)
    for place in ((42, 18, 14), (25, 31, 14), (59, 31, 14), (13, 52, 13), (42, 41, 15), (71, 52, 13), (28, 58, 14), (56, 58, 14)):
        gem(b, *place)
    save('items/gem_pile', b.rim(b.rim_width * b.px).drop(3, 6, 4, .35).image(2))


def gold_pile(save):
    """The icon of much gold."""
    b = Thing('items', 84, 84, 1.6)
    for x, y in ((42, 22), (28, 33), (57, 33), (16, 46), (43, 45), (70, 46), (10, 61), (32, 60), (54, 60), (75, 61), (20, 73), (44, 74), (66, 73)):
        coin = lambda dy, rx, ry: f'M{x - rx} {y + dy}a{rx} {ry} 0 1 0 {2 * rx} 0a{rx} {ry} 0 1 0 {-2 * rx} 0Z'
        b.lay(coin(4, 13, 7.5), 'A8701E', .4).lay(coin(0, 13, 7.5), GOLD, 0).lay(coin(0, 8.4, 4.3), 'F7D36A', 0)
    save('items/gold_pile', b.rim(b.rim_width * b.px).drop(3, 6, 4, .35).image(2))


def coal(save):
    """A heap of lumps, each with a lit side."""
    b = Thing('items', 84, 84, 1.6)
    for x, y, r in ((42, 24, 17), (22, 46, 17), (62, 46, 17), (12, 66, 14), (42, 62, 18), (73, 66, 14)):
        at = lambda *corners: poly(*((x + u * r, y + v * r) for u, v in corners))
        b.lay(at((-.95, -.1), (-.45, -.85), (.4, -.95), (1, -.2), (.8, .7), (-.1, 1), (-.85, .65)), '3A3442', .6)
        b.lay(at((-.95, -.1), (-.45, -.85), (.4, -.95), (.1, -.15)), '7A7484', 0).lay(at((.4, -.95), (1, -.2), (.1, -.15)), '5A5464', 0)
    save('items/coal', b.rim(b.rim_width * b.px).drop(3, 6, 4, .35).image(2))


def prism(save):
    """White light goes in, a fan of colours comes out."""
    b = Thing('items', 84, 84, 1.6).lay('M0 50L36 40L37 45L1 57Z', 'FFF4DC', .3)
    for i, colour in enumerate(('D14A34', 'F0B13F', '6FA84E', '4F97D0', '9163BE')):
        edge = lambda j: (84, 26 + j * 9.6)
        b.lay(poly((44, 39 + i), edge(i), edge(i + 1), (44, 40 + i)), colour, .2)
    b.lay('M40 6L76 72H4Z', '3A2A38', .6).lay('M40 13L70.5 69H9.5Z', '8FD0F2', 0).lay('M40 13L46 69H9.5Z', 'CDEBFA', 0)
    save('items/prism', b.rim(b.rim_width * b.px).drop(3, 6, 4, .35).image(2))


def gems(save):
    """What the gem shop sells: more gems from picture to picture."""
    shop = lambda: Thing('gem_shop', 120, 100)
    heap = lambda b, *places: [gem(b, *place) for place in places]
    b = shop()
    heap(b, (40, 66, 22), (82, 70, 20), (62, 38, 22))
    b.done(save, 'gems_1')
    b = shop()
    heap(b, (60, 28, 19), (36, 44, 19), (84, 44, 19), (20, 72, 18), (60, 56, 20), (100, 72, 18), (42, 78, 18), (79, 78, 18))
    b.done(save, 'gems_2')
    b = shop()
    heap(b, (44, 20, 15), (76, 20, 15), (60, 14, 16))
    b.lay('M34 26H86L82 38Q108 62 98 88Q60 102 22 88Q12 62 38 38Z', '9163BE').lay('M33 32Q60 42 87 32L84 42Q60 50 36 42Z', GOLD, .4)
    heap(b, (60, 68, 16))
    b.done(save, 'gems_3')
    b = shop()
    heap(b, (38, 38, 16), (82, 38, 16), (60, 26, 18), (24, 56, 15), (96, 56, 15), (50, 54, 17), (74, 54, 17))
    b.lay('M4 62H116L104 90H16Z', 'B9C2C9').lay('M1 58H119V68H1Z', '8A939C', .4)
    b.done(save, 'gems_4')
    b = shop()
    b.lay('M18 44V26Q18 6 40 6H80Q102 6 102 26V44Z', 'D14A34').lay('M28 44V28Q28 15 42 15H78Q92 15 92 28V44Z', '3A2A38', 0)
    heap(b, (42, 42, 15), (78, 42, 15), (60, 32, 17))
    b.lay(rect(14, 50, 92, 44), 'D14A34').lay(rect(12, 48, 96, 9) + rect(12, 87, 96, 8) + rect(24, 50, 11, 44) + rect(85, 50, 11, 44), GOLD, .4)
    b.lay(circle(60, 60, 9), 'FFF4DC', .4).lay(circle(60, 60, 3), '3A2A38', 0).done(save, 'gems_5')
    b = shop()
    b.lay(rect(10, 4, 100, 90), '8A5A3C').lay(rect(17, 11, 86, 76), '3A2A38', 0)
    heap(b, (33, 30, 13), (60, 30, 13), (87, 30, 13), (33, 67, 13), (60, 67, 13), (87, 67, 13))
    b.lay(rect(14, 44, 92, 6) + rect(14, 82, 92, 7), 'C98F4A', .4).lay('M4 2H116V12H4ZM6 90H114V99H6Z', GOLD, .5).done(save, 'gems_6')


def faces(save):
    """What speech bubbles hold in place of words: glad, laughing, angry, frightened, in love, asleep. Texts name them by these codes."""
    dots = lambda r=4.2: circle(23, 29, r) + circle(45, 29, r)
    heart = lambda x: f'M{x} 37C{x - 15} 28 {x - 8} 17 {x} 24C{x + 8} 17 {x + 15} 28 {x} 37Z'
    for code, (paper, eyes, eye_ink, eye_line, mouth, mouth_line) in enumerate((
            ('F7C65A', dots(), '3A2A38', 0, 'M20 42Q34 56 48 42', 4),
            ('F7C65A', 'M17 31Q23 22 29 31M39 31Q45 22 51 31', '3A2A38', 4, 'M18 39H50Q47 57 34 57Q21 57 18 39Z', 0),
            ('E8842C', 'M16 22L29 29M52 22L39 29', '3A2A38', 4.5, 'M22 50Q34 39 46 50', 4),
            ('8FD0F2', dots(5.4), '3A2A38', 0, circle(34, 48, 7), 0),
            ('F7C65A', heart(22) + heart(46), 'C4452F', 0, 'M22 45Q34 55 46 45', 4),
            ('C9B6E4', 'M17 30Q23 36 29 30M39 30Q45 36 51 30', '3A2A38', 4, circle(34, 47, 4), 0))):
        b = Thing('faces', 68, 68).lay(circle(34, 34, 30), paper)
        b.lay(eyes, eye_ink, 0, stroke=eye_line).lay(mouth, '3A2A38', 0, stroke=mouth_line)
        save(f'faces/{{{code}}}', b.rim(b.rim_width * b.px).drop(2, 4, 3, .3).image(2))


ALL = (trophies, rungs, boxes, dice_cup, envelope, pot, airship_parts, gem_pile, gold_pile, coal, prism, gems, faces)
