"""What the city needs no memory for: houses that stand behind dialogs only, drawn smaller than those of buildings.py and with
their flags in one piece, the city's own houses as they stand elsewhere, and a post for a lantern."""
import os.path

from PIL import ImageOps

import buildings
from buildings import BLUE, CREAM, DARK, GLOW, GOLD, PLUM, POLE, RED, TEAL, WOOD, Stand, arch, gable, poly, rect, scallop
from paper import circle


class House(Stand):
    folder, rim_width = 'houses/', 3.6

    def __init__(self, w, h):
        super().__init__(w, h, k=1.05)

    def flag(self, x, y, h, colour, side=1):
        self.lay(rect(x - 1.5, y - h, 3, h), POLE, .4)
        self.lay(f'M{x} {y - h}q{side * 12} 7 {side * 20} 4t{side * 18} 5q{side * -8} 5 {side * -20} 8t{side * -18} 5Z', colour, .5)

    def windows(self, wall, panes, colour, bars=True):
        """Cuts lit windows (x, y, width, height) into a wall."""
        cut = ''.join(rect(*pane) for pane in panes)
        self.lay(cut, GLOW, 0).lay(wall + cut, colour, .7)
        if bars:
            self.lay(''.join(rect(x + w / 2 - 2, y, 4, h) + rect(x, y + h / 2 - 2, w / 2 - 2, 4) + rect(x + w / 2 + 2, y + h / 2 - 2,
                w / 2 - 2, 4) for x, y, w, h in panes), WOOD, .3)
        return self

    def door(self, x, y, w, h, colour=DARK, frame=WOOD):
        return self.lay(arch(x, y, w, h), colour, 0).lay(arch(x - 8, y - 9, w + 16, h + 9) + arch(x, y, w, h), frame, .6)


def post_office(save):
    b, wall = House(300, 290), gable(40, 70, 220, 210, 82)
    b.lay(rect(210, 30, 26, 90), '8A5A4A').lay(rect(204, 24, 38, 12), POLE).lay(wall, 'B98A5E')
    b.windows(wall, ((62, 190, 46, 46), (192, 190, 46, 46)), 'F0D9B0').door(128, 200, 44, 80, '8C3A30')
    b.roof(poly((14, 164), (112, 46), (188, 46), (286, 164)), BLUE, '345678', 48, 164, 5, 14, 286, 11)
    b.lay(poly((94, 84), (206, 84), (206, 158), (94, 158)), 'FFF4DC', 1).lay(poly((94, 84), (206, 84), (150, 128)), 'EAD6B0', .7)
    b.lay(circle(150, 126, 12), RED, .5)
    b.lay(rect(262, 216, 28, 50), RED, .8).lay('M262 218A14 14 0 0 1 290 218Z', 'A83628', .3).lay(rect(267, 228, 18, 5), DARK, 0).lay(
        rect(272, 266, 8, 16), POLE, .2)
    b.done(save, 'post_office')


def town_hall(save):
    b, wall = House(330, 330), rect(30, 170, 270, 150)
    b.lay(wall, 'A9805C')
    b.windows(wall, [(x, 206, 30, 44) for x in (46, 92, 208, 254)], CREAM)
    b.roof(poly((14, 180), (52, 122), (278, 122), (316, 180)), 'C9603F', 'A84A38', 124, 180, 3, 14, 316, 13)
    b.lay(rect(118, 92, 94, 228), 'EAD6B0', 1).lay(rect(110, 170, 110, 10), GOLD, .5).door(143, 248, 44, 72)
    b.lay(circle(165, 132, 33), WOOD, .7).lay(circle(165, 132, 27), 'FFF4DC', .2)
    b.lay('M165 132V112M165 132L178 140', DARK, .2, stroke=4.5)
    b.roof(poly((100, 96), (165, 18), (230, 96)), '4F8F88', TEAL, 24, 98, 4, 100, 230, 6)
    b.flag(165, 24, 20, RED)
    b.lay(rect(22, 308, 286, 14), '8A5A4A', .5).done(save, 'town_hall')


def hall_of_fame(save):
    """Three steps for the best, below a laurel."""
    b = House(330, 290).lay(rect(34, 100, 262, 172), '6B5A78').lay(circle(165, 170, 70), GLOW, 0)
    for x, top, c, mark in ((70, 222, 'CFD4DA', 'round-star'), (130, 196, GOLD, 'trophy-cup'), (190, 236, 'D9905A', 'round-star')):
        b.lay(rect(x + 2, top, 68, 272 - top), c, .7)
        b.icon(mark, x + 36, top - (24 if top > 200 else 32), 44 if top > 200 else 66, 'F1E6CF' if top > 200 else 'C98A2A', .6)
    for x in (32, 276):
        b.lay(rect(x, 106, 22, 166), 'E4DACA').lay(rect(x - 6, 100, 34, 10) + rect(x - 6, 262, 34, 10), 'CFC4B4', .4)
    b.lay(rect(18, 84, 294, 20), 'D9CDBB', .9).lay(poly((14, 86), (165, 16), (316, 86)), 'E4DACA', 1).lay(
        poly((54, 79), (165, 28), (276, 79)), RED, 0)
    b.icon('laurels', 165, 60, 40, GOLD, .4)
    b.lay(rect(14, 270, 302, 14), 'A89C90', .6).done(save, 'hall_of_fame')


def wagon(save):
    """Where the troupe lives."""
    b, side = House(330, 270), 'M42 206L30 96H300L288 206Z'
    b.lay(circle(88, 226, 34) + circle(88, 226, 25), RED).lay(circle(242, 226, 34) + circle(242, 226, 25), RED)
    for x in (88, 242):
        b.lay(f'M{x - 26} 226h52M{x} 200v52M{x - 18} 208l36 36M{x + 18} 208l-36 36', GOLD, .3, stroke=5).lay(circle(x, 226, 9), POLE, .3)
    b.lay(side, '8C3A30').windows(side, ((58, 122, 50, 44), (222, 122, 50, 44)), '4F8F88').door(142, 120, 46, 86, 'C4452F', GOLD)
    b.lay(scallop(28, 302, 94, 104, 11), GOLD, .6)
    roof = 'M14 98C30 50 90 26 165 26C240 26 300 50 316 98Z'
    b.lay(roof, CREAM, 1)
    for x0, x1 in ((58, 98), (140, 190), (232, 272)):
        b.lay(f'M{x0} 100Q{x0 + 20} 50 {(x0 + 330) / 3 + 28} 20H{(x1 + 330) / 3 + 28}Q{x1 + 8} 50 {x1} 100Z', RED, 0, roof)
    b.lay(rect(236, 12, 16, 36), POLE, .4).lay(rect(30, 200, 270, 12), WOOD, .7)
    b.icon('drama-masks', 165, 74, 42, DARK, .3)
    b.lay('M288 208L326 240', WOOD, .5, stroke=7).done(save, 'wagon')


def booth(save):
    """A stall of the fair, with a wheel of fortune."""
    b = House(300, 300).lay(rect(40, 110, 220, 182), '5D4270').lay(circle(150, 172, 66), GLOW, 0)
    b.lay(circle(150, 172, 58), WOOD, .8).lay(circle(150, 172, 52), CREAM, .2)
    for i, c in enumerate((RED, GOLD, TEAL, PLUM)):
        x, y = ((1, 0), (0, 1), (-1, 0), (0, -1))[i]
        u, v = (x - y) * .707, (x + y) * .707
        b.lay(f'M150 172L{150 + 52 * x} {172 + 52 * y}A52 52 0 0 1 {150 + 52 * u:.1f} {172 + 52 * v:.1f}Z', c, 0)
    b.lay(circle(150, 172, 10), GOLD, .5).lay(poly((140, 108), (160, 108), (150, 130)), DARK, .6)
    b.lay(rect(30, 234, 240, 58), 'D8B07C', .8).lay(rect(30, 234, 240, 11), CREAM, .3)
    for x in (70, 110, 150, 190, 230):
        b.lay(poly((x, 252), (x + 13, 267), (x, 282), (x - 13, 267)), RED if x % 80 == 70 else TEAL, .2)
    for x in (28, 262):
        b.lay(rect(x, 96, 10, 196), POLE, .5)
    tent = poly((150, 20), (290, 96), (10, 96))
    b.lay(scallop(8, 292, 94, 106, 10), RED, 1).lay(tent, CREAM, .2)
    for x in (10, 66, 122, 178, 234):
        b.lay(poly((150, 20), (x + 28, 98), (x, 98)), RED, 0, tent).lay(f'M{x + 29} 94h27v12a14 14 0 0 1 -27 0Z', CREAM, 0)
    b.flag(150, 26, 18, GOLD)
    b.done(save, 'booth')


def stable(save):
    b, wall = House(320, 270), poly((34, 262), (34, 128), (80, 72), (240, 72), (286, 128), (286, 262))
    b.lay(wall, '7A3B2E').lay(rect(56, 150, 80, 70) + rect(184, 150, 80, 70), GLOW, 0)
    b.icon('horse-head', 98, 184, 74, '7A4A33', .6)
    b.icon('sheep', 224, 192, 66, 'FFF4DC', .6)
    holes = rect(56, 150, 80, 70) + rect(184, 150, 80, 70)
    b.lay(wall + holes, 'C4583F', .8)
    for x in (56, 184):
        b.lay(rect(x - 4, 216, 88, 46), WOOD, .6).lay(f'M{x} 222L{x + 80} 256M{x + 80} 222L{x} 256', 'F4E3C3', .2, stroke=6)
    b.lay(rect(150, 128, 20, 134), 'F4E3C3', .4)
    b.roof(poly((12, 142), (72, 44), (248, 44), (308, 142), (286, 142), (240, 76), (80, 76), (34, 142)), '6B4A5E', '54394C', 44, 142, 4, 12, 308, 12)
    b.lay(circle(160, 106, 21), GLOW, 0).lay(circle(160, 106, 26) + circle(160, 106, 19), 'F4E3C3', .5)
    b.icon('horseshoe', 160, 106, 32, DARK, .2)
    b.done(save, 'stable')


def tea_house(save):
    b, wall = House(300, 300), rect(56, 196, 188, 90)
    b.lay(wall, '8C3A30').lay(rect(70, 206, 160, 70), GLOW, 0).lay(wall + rect(72, 208, 44, 66) + rect(128, 208, 44, 78) + rect(184, 208,
        44, 66), 'EAD6B0', .7)
    for x in (72, 184):
        b.lay(f'M{x + 15} 208V274M{x + 30} 208V274M{x} 230H{x + 44}M{x} 252H{x + 44}', WOOD, .2, stroke=3)
    b.icon('teapot', 150, 250, 44, DARK, .3)
    b.lay('M8 206C60 196 84 168 92 146H208C216 168 240 196 292 206L282 216H18Z', TEAL, 1).lay('M18 216H282L278 208H22Z', GOLD, .2)
    b.lay(rect(100, 104, 100, 48), 'EAD6B0', .6).lay(rect(112, 114, 20, 26) + rect(140, 114, 20, 26) + rect(168, 114, 20, 26), GLOW, 0)
    b.lay('M54 116C92 106 118 74 138 36H162C182 74 208 106 246 116L238 124H62Z', TEAL, 1).lay('M62 124H238L234 117H66Z', GOLD, .2)
    b.lay(circle(150, 30, 9), GOLD, .5).lay(rect(40, 282, 220, 12), WOOD, .6)
    for x in (30, 270):
        b.lay(rect(x - 1, 212, 2, 14), POLE, 0).lay(circle(x, 238, 14), RED, .6).lay(rect(x - 7, 223, 14, 4) + rect(x - 7, 249, 14, 4), GOLD, .2)
    b.done(save, 'tea_house')


def treasury(save):
    b, wall = House(310, 280), rect(40, 110, 230, 150)
    b.lay(wall, '9C8F86').windows(wall, ((60, 150, 40, 56), (210, 150, 40, 56)), 'E4DACA', False)
    for x in (60, 210):
        b.lay(f'M{x + 10} 150V206M{x + 20} 150V206M{x + 30} 150V206', POLE, .3, stroke=4)
    b.lay(circle(155, 196, 50), '8A7D76', .8).lay(circle(155, 196, 42), GOLD, .4).lay(circle(155, 196, 30), 'C98A2A', .3)
    b.lay('M155 170V222M129 196H181M137 178L173 214M173 178L137 214', 'F7D36A', .4, stroke=6).lay(circle(155, 196, 9), POLE, .4)
    for x in (40, 112, 182, 252):
        if x in (40, 252):
            b.lay(rect(x, 110, 18, 150), 'F4EBDD', .5)
    b.lay(rect(28, 92, 254, 20), 'D9CDBB', .9).lay(poly((22, 94), (155, 24), (288, 94)), 'F4EBDD', 1).lay(
        poly((60, 87), (155, 36), (250, 87)), PLUM, 0)
    b.icon('two-coins', 155, 68, 40, GOLD, .4)
    b.lay(rect(26, 256, 258, 16), 'A89C90', .6)
    for x, y in ((34, 250), (48, 250), (41, 240), (276, 250), (262, 250)):
        b.lay(f'M{x - 11} {y - 4}h22v8h-22Z', GOLD, .4)
    b.done(save, 'treasury')


def lighthouse(save):
    b, body = House(230, 330), poly((70, 300), (86, 110), (144, 110), (160, 300))
    b.lay('M20 316C24 286 60 278 90 284C130 270 190 280 212 316Z', '85737C').lay(body, CREAM, .8)
    for y in (134, 206, 278):
        b.lay(rect(50, y, 130, 36), RED, 0, body)
    b.lay(arch(104, 262, 24, 40), DARK, 0).lay(arch(107, 180, 16, 24), GLOW, 0)
    b.lay(rect(74, 102, 82, 11), POLE, .8).lay(rect(90, 62, 50, 40), GLOW, .2).lay(circle(115, 82, 13), 'FFF6D8', 0)
    b.lay(rect(90, 62, 5, 40) + rect(135, 62, 5, 40) + rect(112, 62, 4, 40), POLE, .3).lay('M80 64Q115 14 150 64Z', TEAL, 1).lay(
        circle(115, 32, 7), GOLD, .4)
    b.lay('M8 322C30 300 44 312 58 318C76 302 96 306 110 318C128 302 150 304 164 318C180 304 204 304 222 322Z', '6FA9C0', .8)
    b.done(save, 'lighthouse')


def lamp_post(save):
    """A crook on which one of the lanterns of props.py hangs."""
    b = Stand(120, 230, k=1.55)
    b.folder = House.folder
    b.lay('M26 226Q28 214 40 214Q52 214 54 226Z', '8FA05C').lay('M40 222V52C40 20 92 14 92 38', WOOD, .8, stroke=9).lay(
        circle(92, 40, 6), GOLD, .4).done(save, 'lamp_post')


def with_flags(building):
    """A house of the city in one piece with its flags, which only the city lets fly."""
    def draw(save):
        flags = {}
        buildings.flags(lambda name, im, pivot, **_: flags.update({name: (im, pivot)}))

        def keep(name, im, pivot, hang):
            for hung in hang:
                flag, (x, y) = flags[hung['texture']]
                if hung['flip']:
                    flag, x = ImageOps.mirror(flag), flag.width - x
                im.alpha_composite(flag, (round(hung['at'][0] - x), round(hung['at'][1] - y)))
            save('houses/' + os.path.basename(name), im, pivot=pivot)
        building(keep)
    return draw


ALL = (post_office, town_hall, hall_of_fame, wagon, booth, stable, tea_house, treasury, lighthouse, lamp_post,
    *map(with_flags, (buildings.playhouse, buildings.arena, buildings.tower, buildings.club, buildings.gate, buildings.inn)))
