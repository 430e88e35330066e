"""Builds the props:  blender -b --python build_props.py -- OUT_FOLDER [NAME ...]"""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.join(HERE, '..', 'common')]
sys.path += [os.path.join(HERE, '..', 'title'), os.path.join(HERE, '..', 'pictures')]

import bay_tools
import body_tools
import events
import gift_boxes
import markers
import passers
import sprayers
import strollers
from prop import Exporter

PROPS = {make.__name__: make for make in (
    sprayers.foam_lance, sprayers.pressure_washer, sprayers.spray_gun,
    body_tools.grinder, body_tools.mallet, body_tools.wheel_drill, body_tools.dent_puller,
    bay_tools.oil_bottle, bay_tools.coolant_bottle, bay_tools.washer_bottle, bay_tools.clip_red, bay_tools.clip_black,
    gift_boxes.gift_box, gift_boxes.gift_box_001, gift_boxes.gift_box_002,
    markers.scanner, markers.car_space, markers.port_lock, markers.port_free, markers.port_money,
    markers.king_stage, markers.crown,
    strollers.stroller_dealer, strollers.stroller_mechanic, strollers.stroller_lady, strollers.stroller_gentleman,
    strollers.stroller_student,
    passers.passing_car, passers.passing_van,
    events.trophy, events.launcher, events.fuel_station, events.fuel_nozzle, events.hungry_car)}


def main():
    out, *names = sys.argv[sys.argv.index('--') + 1:]
    for name in names:
        if name not in PROPS:
            sys.exit("No prop is called '%s', only: %s" % (name, ' '.join(PROPS)))
    os.makedirs(out, exist_ok=True)
    for name in names or PROPS:
        Exporter(PROPS[name]()).save(name, os.path.join(out, name + '.glb'))


if __name__ == '__main__':
    main()
