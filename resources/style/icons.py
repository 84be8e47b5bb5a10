"""The standard icons and the pictures of messages.

An icon has 16 by 16 pixels, with 1 free at the edge, and strokes of 1.5 with round ends. The middle of a straight
stroke lies on a quarter, so that its outer edge falls between two pixels, or on 8, where it shares two evenly.
"""
import look
from drawing import Picture, arc, disc, grown, outline, pairs, polygon, rounded_box, stroke, turned, union, without

WIDTH = 1.5
MIDDLE = look.ICON / 2


def line(*coordinates):
    return stroke(pairs(*coordinates), WIDTH)


def loop(*coordinates):
    return line(*coordinates, *coordinates[:2])


def bow(x, y, radius, start, end):
    return stroke(arc(x, y, radius, start, end), WIDTH)


def circle(x, y, radius):
    return outline(disc(x, y, radius), WIDTH)


def frame(left, top, right, bottom, radius=1.5):
    return outline(rounded_box(left, top, right, bottom, radius), WIDTH)


def turn(shape, degrees):
    return turned(shape, degrees, MIDDLE, MIDDLE)


def plus(x, y, reach):
    return union(line(x - reach, y, x + reach, y), line(x, y - reach, x, y + reach))


def cross(x, y, reach):
    return union(line(x - reach, y - reach, x + reach, y + reach), line(x - reach, y + reach, x + reach, y - reach))


def arrows():
    chevron = line(10, 3.25, 5.25, 8, 10, 12.75)
    arrow = union(line(8, 2.75, 8, 13.25), line(3.75, 7, 8, 2.75, 12.25, 7))
    return {
        "left": chevron, "up": turn(chevron, 90), "right": turn(chevron, 180), "down": turn(chevron, 270),
        "moveup": arrow, "movedown": turn(arrow, 180),
        "arrow": turn(arrow, 90),
        "default": union(line(5.75, 2.5, 2.5, 5.75, 5.75, 9),
                         stroke([(3, 5.75), *arc(9.5, 9.5, 3.75, -90, 90), (6.5, 13.25)], WIDTH)),
    }


def signs():
    return {
        "plus": plus(8, 8, 4.25),
        "minus": line(3.75, 8, 12.25, 8),
        "mul": union(*(turn(line(8, 3.25, 8, 12.75), angle) for angle in (0, 60, 120))),
        "div": union(line(3.25, 8, 12.75, 8), disc(8, 4, 1.25), disc(8, 12, 1.25)),
        "add": union(circle(8, 8, 6.25), plus(8, 8, 2.5)),
        "ok": line(2.75, 8.5, 6.25, 12, 13.25, 4.25),
        "cancel": cross(8, 8, 4.5),
        "enable": union(bow(8, 8.5, 5.5, -48, 228), line(8, 1.75, 8, 7.5)),
        "play": grown(polygon(pairs(5, 3.5, 12.5, 8, 5, 12.5)), 1),
        "pause": union(rounded_box(4, 3, 7, 13, 1), rounded_box(9, 3, 12, 13, 1)),
        "bullet1": disc(8, 8, 3),
        "bullet2": rounded_box(5, 5, 11, 11, 1),
        "bullet3": turn(rounded_box(5, 5, 11, 11, 0), 45),
    }


def question_mark():
    hook = stroke([*arc(8, 5.5, 2.9, -170, 50), (8.4, 8.8), (8, 9.75)], WIDTH)
    return union(hook, disc(8, 13, 1.1))


def window_buttons():
    front = (2.75, 5.75, 10.25, 13.25)
    return {
        "close": cross(8, 8, 3.75),
        "maximize": frame(3.75, 3.75, 12.25, 12.25, 1),
        "unmaximize": union(frame(*front, 1), stroke([(6, 2.75), *arc(11.25, 4.75, 2, -90, 0), (13.25, 10)], WIDTH)),
        "minimize": line(3.75, 11.25, 12.25, 11.25),
        "collapse": line(4.5, 6.5, 8, 10, 11.5, 6.5),
        "help": question_mark(),
    }


def check_boxes():
    box = frame(2.75, 2.75, 13.25, 13.25, 2)
    return {
        "checkboxoff": box,
        "checkboxon": without(rounded_box(2, 2, 14, 14, 2.75), line(5, 8.25, 7.1, 10.4, 11, 5.75)),
        "checkboxgrayed": union(box, line(5.75, 8, 10.25, 8)),
    }


def pencil():
    return union(loop(10.75, 2, 14, 5.25, 6, 13.25, 2, 14, 2.75, 10), line(8.75, 4.25, 11.75, 7.25))


def files():
    sheet = loop(2.75, 1.75, 9.5, 1.75, 13.25, 5.5, 13.25, 14.25, 2.75, 14.25)
    label = line(5.75, 3, 5.75, 6.25, 9, 6.25)
    front = (5.75, 5.75, 14.25, 14.25)
    corner = stroke([(2.75, 10.25), *arc(3.25, 8.75, 1.5, 120, 180), *arc(3.25, 3.25, 1.5, 180, 270),
                     *arc(8.75, 3.25, 1.5, 270, 330), (10.25, 2.75)], WIDTH)
    board = union(rounded_box(5, 1, 11, 5, 1), frame(2.75, 2.75, 13.25, 14.25), line(5.75, 7.75, 10.25, 7.75),
                  line(5.75, 10.75, 8.25, 10.75))
    shoulder = [(5.25, 1.75), *arc(12.25, 3.75, 2, -90, 0), (14.25, 10.75)]
    pen = union(stroke(pairs(10.25, 13.25, 13.9, 9.6), 2.2), polygon(pairs(9.4, 12.5, 11, 14.1, 8.5, 15)))
    return {
        "report": union(sheet, line(5.75, 7.75, 10.25, 7.75), line(5.75, 10.75, 10.25, 10.75)),
        "deletefile": union(sheet, cross(8, 9, 2)),
        "directory": loop(1.75, 2.75, 6, 2.75, 7.75, 4.75, 14.25, 4.75, 14.25, 13.25, 1.75, 13.25),
        "directoryup": union(line(3.25, 6, 6.75, 2.5, 10.25, 6),
                             stroke([(6.75, 3), *arc(9.75, 10.25, 3, 180, 90), (13.25, 13.25)], WIDTH)),
        "load": union(line(12.25, 7.5, 12.25, 4.75, 7.5, 4.75, 5.75, 2.75, 1.75, 2.75, 1.75, 13.25),
                      loop(1.75, 13.25, 4.5, 7.75, 14.25, 7.75, 12, 13.25)),
        "save": union(loop(2.75, 2.75, 10.75, 2.75, 13.25, 5.25, 13.25, 13.25, 2.75, 13.25), label, disc(8, 10, 1.5)),
        "saveas": union(pen, line(5.75, 13.25, 2.75, 13.25, 2.75, 2.75, 10.75, 2.75, 13.25, 5.25), label),
        "clipboardcopy": union(frame(*front), corner),
        "clipboardpaste": board,
        "duplicate": union(frame(1.75, 4.75, 11.25, 14.25), plus(6.5, 9.5, 1.5), stroke(shoulder, WIDTH)),
        "delete": union(line(1.75, 4.75, 14.25, 4.75), line(5.75, 4.5, 5.75, 1.75, 10.25, 1.75, 10.25, 4.5),
                        stroke([(3.75, 5), *arc(5.25, 12.75, 1.5, 180, 90), *arc(10.75, 12.75, 1.5, 90, 0),
                                (12.25, 5)], WIDTH), line(8, 8, 8, 11)),
        "list": union(*(union(disc(3, y, 1.1), line(6.25, y, 13.5, y)) for y in (4, 8, 12))),
    }


def gear():
    teeth = (turn(rounded_box(6.8, 1, 9.2, 4, 0.6), angle) for angle in range(0, 360, 45))
    return union(outline(disc(8, 8, 4), 2), *teeth)


def tools():
    lens = union(circle(7, 7, 5.1), line(11, 11, 14.1, 14.1))
    dashes = union(stroke([(2.75, 4.75), *arc(3.75, 3.75, 1, 180, 270), (4.75, 2.75)], WIDTH),
                   line(7.6, 2.75, 8.4, 2.75))
    lid = stroke(arc(8, 10.6, 6.9, -158, -22), WIDTH)
    return {
        "pencil": pencil(),
        "eraser": union(loop(9.25, 2.5, 14, 7.25, 8, 13.25, 4.75, 13.25, 1.75, 10), line(5.5, 6.5, 10.1, 11.1),
                        line(8, 13.25, 13.5, 13.25)),
        "selector": union(*(turn(dashes, angle) for angle in (0, 90, 180, 270))),
        "process": gear(),
        "eye": union(lid, turn(lid, 180), disc(8, 8, 2)),
        "zoomin": union(lens, plus(7, 7, 1.9)),
        "zoomout": union(lens, line(5.1, 7, 8.9, 7)),
        "zoomdefault": union(lens, line(5.75, 5.9, 7.25, 4.9, 7.25, 9.25)),
    }


def contacts():
    meridian = stroke(arc(13.6, 8, 8.3, 132, 228), 1.25)
    return {
        "www": union(circle(8, 8, 6.25), meridian, turn(meridian, 180), line(2, 8, 14, 8)),
        "mail": union(frame(1.75, 2.75, 14.25, 13.25), line(2.25, 4.75, 8, 9, 13.75, 4.75)),
        "phone": union(frame(3.75, 1.75, 12.25, 14.25, 1.75), line(7.25, 11.25, 8.75, 11.25)),
    }


def draw_icon(shape):
    """Empty pixels carry the colour too, since zooming blends them into the strokes."""
    colour = look.rgb(look.ICON_COLOUR)
    picture = Picture(look.ICON, look.ICON, colour)
    picture.paint(shape, colour)
    return picture


def draw_icons():
    shapes = arrows() | signs() | window_buttons() | check_boxes() | files() | tools() | contacts()
    return {name: draw_icon(shape) for name, shape in shapes.items()}


def draw_message_picture(colour, sign):
    middle = look.MESSAGE_PICTURE / 2
    picture = Picture(look.MESSAGE_PICTURE, look.MESSAGE_PICTURE, look.rgb(colour))
    picture.paint(disc(middle, middle, middle - 1), look.rgb(colour))
    picture.paint(sign, look.rgb(look.COLOURS["dark"]))
    return picture


def draw_message_pictures():
    def bold(*coordinates, width=3):
        return stroke(pairs(*coordinates), width)
    hook = stroke([*arc(16, 12.5, 4.4, -170, 50), (16.6, 17.3), (16, 18.6)], 3)
    colours = look.COLOURS
    return {
        "yes": draw_message_picture(colours["green"], bold(9.5, 16.5, 14, 21, 22.5, 11.5)),
        "no": draw_message_picture(colours["red"], union(bold(11, 11, 21, 21), bold(11, 21, 21, 11))),
        "notice": draw_message_picture(colours["blue"], union(disc(16, 9, 2.3), bold(16, 15.5, 16, 23, width=4))),
        "question": draw_message_picture(colours["blue"], union(hook, disc(16, 23.7, 2))),
        "exclamation": draw_message_picture(look.AMBER, union(bold(16, 9, 16, 16.5, width=4), disc(16, 23, 2.3))),
    }
