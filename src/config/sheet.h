#pragma once
#include "config/gld_base.h"
#include "engine/data/date_time.h"
#include "engine/data/ordered_map.h"
#include <functional>
#include <glm/vec4.hpp>

// The one loader of all sheets. A sheet is described by its key columns and a table of titles and members:
//
//     AllDealers = Sheet("Dealers").read<Dealer>({"id"}, {
//         {"id", &Dealer::Id, strict},                          a number that must be one
//         {"picture", &Dealer::Icon},                           read by the member's type
//         {"pays in", &Dealer::Currency, currencyOfWord},       through a function of the text
//         {"age", [](Dealer& dealer, const SheetCell& cell) { ... }},
//     }).by(&Dealer::Id);
//
// A row counts when all its key cells are filled. A plain cell that does not read is reported and gives 0; a strict one
// is reported and costs its row. The load always goes on.

class Sheet;
constexpr struct StrictReading {
} strict;

/// One cell and the ways to read it.
struct SheetCell {
    Sheet& sheet;
    int row, column;
    const std::string& text;

    int asInt() const;
    float asFloat() const;
    int asStrictInt() const;
    float asStrictFloat() const;
    DateTime asStrictDate() const;
    glm::vec4 asColor() const;  ///< RRGGBB or RRGGBBAA; anything else gives white

    SheetCell beside(const std::string& title) const;  ///< another cell of this row
    /// This cell with another text, such as a piece of its own. `piece` must outlive the result.
    SheetCell holding(const std::string& piece) const { return {sheet, row, column, piece}; }
    void reject(const std::string& why) const;  ///< reports the cell; its row gives no record

    void into(std::string& value) const { value = text; }
    void into(int& value) const { value = asInt(); }
    void into(float& value) const { value = asFloat(); }
    void into(std::vector<std::string>& pieces) const;  ///< cut at every comma
    void into(int& value, StrictReading) const { value = asStrictInt(); }
    void into(DateTime& value, StrictReading) const { value = asStrictDate(); }
};

/// A column's title and what becomes of its cells.
template<class Record> struct SheetColumn {
    std::string title;
    std::function<void(Record&, const SheetCell&)> read;

    SheetColumn(std::string title, decltype(read) read) : title(std::move(title)), read(std::move(read)) {}
    template<class Value, class Owner> SheetColumn(std::string title, Value Owner::* member)
        : SheetColumn(std::move(title), [member](Record& into, const SheetCell& cell) { cell.into(into.*member); }) {}
    template<class Value, class Owner> SheetColumn(std::string title, Value Owner::* member, StrictReading)
        : SheetColumn(std::move(title),
                      [member](Record& into, const SheetCell& cell) { cell.into(into.*member, strict); }) {}
    template<class Value, class Owner, class Meaning>
    SheetColumn(std::string title, Value Owner::* member, Meaning meaning)
        : SheetColumn(std::move(title),
                      [member, meaning](Record& into, const SheetCell& cell) { into.*member = meaning(cell.text); }) {}
};

/// What the words of a column stand for.
template<class Value> struct SheetWords {
    Value otherwise;
    std::vector<std::pair<std::string_view, Value>> words;

    Value operator()(const std::string& text) const {
        for (auto& [word, value] : words)
            if (word == text) return value;
        return otherwise;
    }
};

/// The records of a sheet in row order, to be poured into a list or map. A `key` is a member or a function.
template<class Record> struct SheetRecords {
    struct Row {
        int number;
        Record record;
    };
    template<class Key> using KeyOf = std::decay_t<std::invoke_result_t<Key, const Record&>>;

    std::vector<Row> rows;
    std::string path;

    std::vector<Record> list() const {
        std::vector<Record> all;
        for (auto& row : rows) all.push_back(row.record);
        return all;
    }
    /// A later row replaces an earlier one of the same key.
    template<class Key> OrderedMap<KeyOf<Key>, Record> by(Key key) const {
        OrderedMap<KeyOf<Key>, Record> map;
        for (auto& row : rows) map[std::invoke(key, row.record)] = row.record;
        return map;
    }
    /// A later row of the same key is reported and left out.
    template<class Key> OrderedMap<KeyOf<Key>, Record> byUnique(Key key) const;
    template<class Key> OrderedMap<KeyOf<Key>, std::vector<Record>> groupedBy(Key key) const {
        OrderedMap<KeyOf<Key>, std::vector<Record>> groups;
        for (auto& row : rows) groups[std::invoke(key, row.record)].push_back(row.record);
        return groups;
    }
    OrderedMap<int, Record> byRowNumber() const {
        OrderedMap<int, Record> map;
        for (auto& row : rows) map[row.number] = row.record;
        return map;
    }
};

/// One of the game's sheets while it is read.
class Sheet : public GameGldBase {
public:
    explicit Sheet(const std::string& name);
    static std::string pathOf(const std::string& name) { return "_GLD/Kestovan - " + name; }
    static void reportRepeatedKey(const std::string& path, int row);

    template<class Record>
    SheetRecords<Record> read(const std::vector<std::string>& keys, const std::vector<SheetColumn<Record>>& columns) {
        SheetRecords<Record> records{{}, FilePath};
        for (int row = firstRow; row < endRow; ++row) {
            if (!hasKeys(row, keys)) continue;
            Record record{};
            rowRejected = false;
            for (auto& column : columns) column.read(record, cell(row, column.title));
            if (!rowRejected) records.rows.push_back({row, std::move(record)});
        }
        return records;
    }

    /// For sheets of several tables, one below the other: `read` now takes the one whose first title this is.
    void goToSection(const std::string& title);
    SheetCell cell(int row, const std::string& title);
    int column(const std::string& title);  ///< -1, reported once, when it is missing
    bool hasColumn(const std::string& title) const { return findColumn(title, titleRow) >= 0; }

    int firstRow = 1, endRow = 0;  ///< the rows that `read` looks at; `endRow` is not one of them

private:
    friend SheetCell;
    bool hasKeys(int row, const std::vector<std::string>& keys);
    std::string placeOf(const SheetCell& cell) const;

    int titleRow = 0;
    std::unordered_map<std::string, int> columnsByTitle;
    bool rowRejected = false;
};

template<class Record> template<class Key> auto SheetRecords<Record>::byUnique(Key key) const
    -> OrderedMap<KeyOf<Key>, Record> {
    OrderedMap<KeyOf<Key>, Record> map;
    for (auto& row : rows) {
        if (map.has(std::invoke(key, row.record))) Sheet::reportRepeatedKey(path, row.number);
        else map[std::invoke(key, row.record)] = row.record;
    }
    return map;
}

/// The sheets' word for yes.
inline bool isYesWord(const std::string& text) { return text == "是"; }
