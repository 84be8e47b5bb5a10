"""The few pictures of controls. They are grey, and take a main colour when the style is loaded."""
import look
from drawing import Picture, disc, grown, pairs, rounded_box, stroke, without
from look import ACCENT, ACCENT_HOT, BUTTON, LINE, ON, RING, RING_HOT, WELL

# Of a picture in nine parts. Its edges and its centre are one pixel, so they stretch evenly.
CORNER = 7
NINE_PART = 2 * CORNER + 1
VALUE_BOX_GAP = 3  # towards the groove


def layers(width, height, *coats):
    picture = Picture(width, height)
    for coat in coats:
        picture.paint(*coat)
    return picture


def nine_part(*coats):
    return layers(NINE_PART, NINE_PART, *coats)


def rim(shape, width=1):
    return without(shape, grown(shape, -width))


def box(radius, left=0, bottom=NINE_PART):
    """The corners of the style's own fills are half a pixel wider than their radius."""
    return rounded_box(left, 0, NINE_PART, bottom, radius + 0.5)


def draw_focus(radius):
    """It reaches under the fill, so that no seam shows in the corners."""
    return nine_part((rim(box(radius), 2), ACCENT.grey))


def draw_value_box(line):
    shape = box(look.FIELD_RADIUS, left=VALUE_BOX_GAP)
    return nine_part((shape, line.grey), (grown(shape, -1), WELL.grey))


def draw_tabs():
    def strip(height):
        return rounded_box(0, NINE_PART - height, NINE_PART, NINE_PART, 0)
    tab = box(look.BUTTON_RADIUS, bottom=2 * NINE_PART)
    selected = (tab, ON.grey, 0.45), (strip(2), ACCENT.grey)
    return {
        "tabline": nine_part((strip(1), LINE.grey)),
        "tabhl": nine_part((tab, BUTTON.grey)),
        "tabselected": nine_part(*selected),
        "tabfocused": nine_part(*selected, (rim(tab), ACCENT.grey)),
    }


def mark_coats(kind, check, hot, margin):
    """A check box or a radio button, `margin` in from the picture's corner."""
    def moved(shape):
        return lambda x, y: shape(x - margin, y - margin)
    size, middle = look.CHECK_BOX, look.CHECK_BOX / 2
    is_radio = kind == "radiobutton"
    shape = moved(disc(middle, middle, middle) if is_radio else rounded_box(0, 0, size, size, look.FIELD_RADIUS))
    if check == "off":
        return shape, [(shape, (RING_HOT if hot else RING).grey), (grown(shape, -1), WELL.grey)]
    if check == "grayed":
        sign = stroke(pairs(4, middle, 10, middle), 2)
    else:
        sign = disc(middle, middle, 3) if is_radio else stroke(pairs(3.6, 7.3, 6, 9.7, 10.4, 4.6), 1.9)
    return shape, [(shape, (ACCENT_HOT if hot else ACCENT).grey), (moved(sign), WELL.grey)]


def draw_mark(kind, check, state):
    """The focus is a line around the mark, one pixel away."""
    shape, coats = mark_coats(kind, check, state.endswith("hl"), 2)
    if state.startswith("focused"):
        coats.append((rim(grown(shape, 2)), ACCENT.grey))
    return layers(look.CHECK_BOX + 4, look.CHECK_BOX + 4, *coats)


def draw_row_mark(check):
    _, coats = mark_coats("checkbox", check, False, 0)
    return layers(look.CHECK_BOX, look.CHECK_BOX, *coats)


def draw_shadow(size):
    """Falls a little downwards, and has faded away at the picture's edge."""
    face = disc(size / 2, size / 2 + 1, size / 2 - look.DIAL_INSET)

    def soft_edge(x, y):
        depth = min(max((2 - face(x, y)) / 4, 0), 1)
        return 0.5 - depth * depth * (3 - 2 * depth)
    return layers(size, size, (soft_edge, (0, 0, 0), 0.55))


def draw_marks():
    """These grow with the zoom."""
    checks = ("off", "on", "grayed")
    return {
        **{kind + check + state: draw_mark(kind, check, state) for kind in ("checkbox", "radiobutton")
           for check in checks for state in ("normal", "hl", "focused", "focusedhl")},
        **{f"rowcheck{check}": draw_row_mark(check) for check in checks},
        "dot": layers(look.DOT, look.DOT, (disc(*[look.DOT / 2] * 3), ACCENT.grey)),
    }


def draw_parts():
    return {
        **{f"focus{radius}": draw_focus(radius) for radius in (look.FIELD_RADIUS, look.BUTTON_RADIUS)},
        "valueboxnormal": draw_value_box(LINE),
        "valueboxhl": draw_value_box(RING),
        "valueboxfocused": draw_value_box(ACCENT),
        **draw_tabs(),
        "knobshadow": draw_shadow(look.KNOB),
        "rotatorshadow": draw_shadow(look.ROTATOR),
        "knobsize": Picture(look.KNOB_WIDTH, look.KNOB),
    }
