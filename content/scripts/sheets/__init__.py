"""Makes the sheets that the game loads. The Chinese column titles are those that its loaders look for."""
import csv
import io

from source import Row, Unreadable

from . import cars, dialogs, dormant, levels, orders, parts, races, rewards, shop

# The first launch after an installation reads these under the ending _BC, and its save must fit the later launches.
FIRST_LAUNCH_COPIES = ("车位配置表", "改装配件配置", "Achievements", "关卡配置表", "王牌车配置表")
# A launch that finds another group of the A/B test stored reads these.
OTHER_GROUPS_COPIES = ("礼包表_B", "七日登录_B", "七日登录_C")


def all_sheets(content):
    """Name -> rows, each a dict from title to cell."""
    sheets = {}
    for topic in (cars, levels, parts, rewards, shop, races, dialogs, orders, dormant):
        sheets |= topic.sheets(content)
    sheets |= {name: sheets[name.rpartition("_")[0]] for name in OTHER_GROUPS_COPIES}
    return sheets | {f"{name}_BC": sheets[name] for name in FIRST_LAUNCH_COPIES}


def as_csv(rows):
    """Where the titles change, a new section begins: an empty row, then its titles."""
    text = io.StringIO()
    writer = csv.writer(text, lineterminator="\n")
    titles = []
    for row in rows:
        if list(row) != titles:
            if titles:
                writer.writerow([""] * len(titles))
            titles = list(row)
            writer.writerow(titles)
        for cell in row.values():
            if isinstance(cell, Row):
                raise Unreadable(cell.place(), f"expected one value, not a list: {cell}")
        writer.writerow(row.values())
    return text.getvalue()


def sheet_files(content):
    """File name -> content."""
    return {f"_GLD/Kestovan - {name}.csv": as_csv(rows) for name, rows in all_sheets(content).items()}
