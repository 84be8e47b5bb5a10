"""The colours, fonts and measures of the style. Sizes are pixels at a zoom of 100 %.

Dark, flat and calm: blue-grey surfaces, light text, one accent that means "a value, or switched on". Depth comes
from three levels (well, window, panel), never from gloss or texture.
"""
from typing import NamedTuple

# The four main colours, which the user may change.
CONTROLS, CAPTIONS, WELLS, ACCENTS = range(4)
MAIN_COLOURS = ("6E7A8C", "66768C", "5E708C", "4FD1BE")


def rgb(text):
    return tuple(bytes.fromhex(text))


class Surface(NamedTuple):
    """A grey that takes hue and saturation from a main colour when the style is loaded."""
    value: int
    main: int

    @property
    def grey(self):
        return (self.value,) * 3

    @property
    def tinted(self):
        """With the style's own main colour, for the few things that loading does not tint."""
        main = rgb(MAIN_COLOURS[self.main])
        return tuple(channel * self.value // max(main) for channel in main)


# Text stands on these. None is above 0x68, so text keeps a contrast of 4.5:1 with any main colours.
WELL = Surface(0x14, WELLS)
WINDOW = Surface(0x1C, CONTROLS)
PANEL = Surface(0x28, CONTROLS)
BUTTON = Surface(0x40, CONTROLS)
HOT = Surface(0x50, CONTROLS)
TITLE = Surface(0x16, CAPTIONS)
CAPTION = Surface(0x34, CAPTIONS)
ON = Surface(0x58, ACCENTS)
ON_HOT = Surface(0x64, ACCENTS)
FOCUSED_DIAL = Surface(0x34, ACCENTS)  # it shares the tint of its outline
FOCUSED_DIAL_HOT = Surface(0x42, ACCENTS)

# Lines and marks. The outline of a fill shares its main colour, so a well has lines of its own.
LINE = Surface(0x3A, CONTROLS)
THUMB = Surface(0x68, CONTROLS)
RING = Surface(0x90, CONTROLS)
RING_HOT = Surface(0xC0, CONTROLS)
WELL_LINE = LINE._replace(main=WELLS)
WELL_RING = RING._replace(main=WELLS)
BAR = Surface(0xA4, ACCENTS)
ACCENT = Surface(0xD8, ACCENTS)
ACCENT_HOT = Surface(0xF4, ACCENTS)

# "shape" stays a pure grey, since grid lines are its inverse.
COLOURS = {"text": "E8EAEE", "shape": "C8C8C8", "highlight": "51D7C1", "light": "32373F", "dark": "15181B",
           "red": "F26F63", "green": "62CF7F", "blue": "64A8F0"}
AMBER = "E8B45A"
ICON_COLOUR = "D5D9E0"
DISABLED_ALPHA = 115

REGULAR, SEMIBOLD, ITALIC = "Inter-Regular", "Inter-SemiBold", "Inter-Italic"
FONTS = {"normal": (REGULAR, 12), "bold": (SEMIBOLD, 12), "italic": (ITALIC, 12), "small": (REGULAR, 11),
         "large1": (SEMIBOLD, 13), "large2": (SEMIBOLD, 14), "large3": (SEMIBOLD, 16), "large4": (SEMIBOLD, 24)}

PANEL_RADIUS = 5
BUTTON_RADIUS = 4
FIELD_RADIUS = 3
ROUND = 1000  # a radius is cut to what fits, so this one makes a disc

SPACE = 4
BORDER = 6
CONTROL_HEIGHT = 20
TAB_HEIGHT = 24
ROW_HEIGHT = 20
SPLITTER = 6
SCROLL_BAR = 10
SHORTEST_THUMB = 24
GROOVE_INSET = 5
VALUE_BOX_WIDTH = 72

ICON = 16
MESSAGE_PICTURE = 32
POINTER = 32
CHECK_BOX = 14
CHECK_COLUMN = 20

KNOB = 41
KNOB_WIDTH = 120
ROTATOR = 71
DIAL_INSET = 3
DOT = 7
