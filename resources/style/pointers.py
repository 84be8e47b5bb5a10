"""The pointers: white with a black outline. They have no soft edges, so each pixel is set by hand.

'#' is white and '+' black; the outline is added. '@' and '*' are the same two at the hot spot.
"""
import look
from drawing import Picture

WHITE, BLACK = (255, 255, 255), (0, 0, 0)

ARROW = """
    *
    +
    +#
    +##
    +###
    +####
    +#####
    +######
    +#######
    +########
    +#########
    +##########
    +######+++++
    +###+##
    +##  ###
    +#    ##
    +     ###
           ##
"""

WAIT = """
    ###########
    +++++++++++
     #########
     #########
     ##+++++##
      ##+++##
       ##+##
        #@#
       #####
      ###+###
     ####+####
     ###+++###
     ##+++++##
    +++++++++++
    ###########
"""

CROSS = """
            #
            #
            #
            #
            #
            #


    ######  @  ######


            #
            #
            #
            #
            #
            #
"""

IBEAM = """
    ### ###
       #
       #
       #
       #
       #
       #
       @
       #
       #
       #
       #
       #
       #
    ### ###
"""

LINK = """
        @#
        ##
        ##
        ##
        ##+##
        ##+##+##
        ##+##+##+##
    ##  ##+##+##+##
    ###+###########
     ##############
      #############
      #############
       ############
       ###########
        ##########
         ########
         ########
"""

NO = """
         #####
       #########
      ###     ###
     ####      ###
     #####      ##
    ##  ###      ##
    ##   ###     ##
    ##    #@#    ##
    ##     ###   ##
    ##      ###  ##
     ##      #####
     ###      ####
      ###     ###
       #########
         #####
"""

PEN = """
               ##
              ####
             +#####
            ##+####
           ####+##
          ######+
         #######
        #######
       #######
      #######
     +######
     #+####
     ##+##
    +###+
    *+
"""

ERASER = """
             ##
            ####
           ######
          ########
         ##########
        ###########
       +##########
      ##+########
     ####+######
    ######+####
    #######+##
     #######+
      @#####
"""

SELECTION = """
         #
         #
         #
         #
         #
    #####@#####
         #
         #
         #
         #   ##+###+##
         #   #       #
             +       +
             #       #
             #       #
             +       +
             #       #
             ##+###+##
"""

MOVE = """
             #
            ###
           #####
          #######
             #
             #
       #     #     #
      ##     #     ##
     ###     #     ###
    #########@#########
     ###     #     ###
      ##     #     ##
       #     #     #
             #
             #
          #######
           #####
            ###
             #
"""

# For all four corners of a window.
SIZE = """
    #####     #####
    ####       ####
    ###         ###
    ## #       # ##
    #   #     #   #
         #   #
          # #
           @
          # #
         #   #
    #   #     #   #
    ## #       # ##
    ###         ###
    ####       ####
    #####     #####
"""

UP_DOWN = """
       #
      ###
     #####
    #######
       #
       #
       #
       #
       @
       #
       #
       #
       #
    #######
     #####
      ###
       #
"""


def read(drawing):
    """{(x, y): mark}, one pixel away from the edges to leave room for the outline."""
    marks = {(x, y): mark for y, row in enumerate(drawing.splitlines()) for x, mark in enumerate(row) if mark != " "}
    left, top = min(x for x, _ in marks), min(y for _, y in marks)
    return {(x - left + 1, y - top + 1): mark for (x, y), mark in marks.items()}


def draw_pointer(marks):
    """(picture, x and y of the hot spot)"""
    picture = Picture(look.POINTER, look.POINTER)
    whites = [place for place, mark in marks.items() if mark in "#@"]
    beside = [(x + dx, y + dy) for x, y in whites for dx, dy in ((-1, 0), (1, 0), (0, -1), (0, 1))]
    for colour, places in ((BLACK, [*marks, *beside]), (WHITE, whites)):
        for x, y in places:
            picture.pixels[y * picture.width + x] = (*colour, 1)
    return picture, *next((place for place, mark in marks.items() if mark in "@*"), (0, 0))


def draw_pointers():
    drawings = {"arrow": ARROW, "wait": WAIT, "cross": CROSS, "ibeam": IBEAM, "link": LINK, "no": NO, "pen": PEN,
                "eraser": ERASER, "selection": SELECTION, "move": MOVE, "size": SIZE, "arrowud": UP_DOWN}
    marks = {name: read(drawing) for name, drawing in drawings.items()}
    marks["arrowlr"] = {(y, x): mark for (x, y), mark in marks["arrowud"].items()}
    marks["hollow"] = {}
    return {name: draw_pointer(pointer) for name, pointer in marks.items()}
