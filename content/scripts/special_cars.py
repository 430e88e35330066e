"""What the game's code knows of single cars: see src/core/cars/special_cars.h. Both must agree; a test compares them."""

LESSON_CARS = ["1001000", "1003000", "1012000"]      # in the order in which the tutorial has the player buy them
SLED = "1034000"
KING_ONLY_CARS = GIFT, CONCEPT_CAR, ENDURANCE_RACER = "1035000", "1036000", "1042000"

# They take no front bumper.
SUPERCARS = {"1031000", "1032000", "1033000"}

# The column of the star sheet that tells what they are worth. For all others it is that of their chapter.
VALUE_COLUMNS = {SLED: 6, GIFT: 6, CONCEPT_CAR: 12, ENDURANCE_RACER: 12}

# King cars that take one five-star car of each of five other types
RECIPES = {CONCEPT_CAR: ("1029000", "1030000", "1031000", "1033000", "1032000"),
           ENDURANCE_RACER: ("1039000", "1040000", "1037000", "1041000", "1038000")}
