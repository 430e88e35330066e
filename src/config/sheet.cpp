/*
 * Finds a sheet's cells by column title and converts their text, naming the place of what does not
 * read. `cell` looks up the column and returns a `SheetCell` that refers back to the sheet.
 * Through it, a strict reading that fails marks the current row as rejected, and the template
 * `read` then drops that record. Plain readings warn and go on with a default.
 */
#include "config/sheet.h"
#include "engine/core/log.h"
#include "engine/data/text.h"
#include <algorithm>
#include <charconv>

Sheet::Sheet(const std::string& name) {
    Init(pathOf(name));
    endRow = rowCount();
}

// Reports count rows from 1, titles included, as an editor of sheets shows them.
void Sheet::reportRepeatedKey(const std::string& path, int row) {
    logs::error(formatText("{0}, row {1}: its id is used further up; the row is skipped", path, row + 1));
}

std::string Sheet::placeOf(const SheetCell& cell) const {
    std::string column = hasCell(titleRow, cell.column) ? "column " + All[titleRow][cell.column] : "a missing column";
    return formatText("{0}, row {1}, {2}: \"{3}\"", FilePath, cell.row + 1, column, cell.text);
}

void Sheet::goToSection(const std::string& title) {
    // The remembered columns belong to the former title row and would point at wrong cells in this
    // section.
    columnsByTitle.clear();
    titleRow = GetStartIndex(title, 0);
    firstRow = titleRow + 1;
    // The run of filled cells in column 0 includes the title: with the title in row 10 and data
    // down to row 14, `firstRow` is 11 and `endRow` 15. A title that is not found gives 0 for
    // both, so no row is read.
    endRow = titleRow < 0 ? 0 : GetEndIndex(titleRow, 0) + 1;
}

int Sheet::column(const std::string& title) {
    auto [known, isNew] = columnsByTitle.try_emplace(title);
    // A -1 is remembered as well, which keeps a missing column from being searched and reported
    // for each row.
    if (isNew) known->second = GetStartColumn(title, titleRow);
    return known->second;
}

SheetCell Sheet::cell(int row, const std::string& title) {
    int index = column(title);
    // The cell refers to the sheet's own text, so it must not outlive the sheet or a new `Init`.
    return {*this, row, index, Cell(row, index)};
}

bool Sheet::hasKeys(int row, const std::vector<std::string>& keys) {
    return std::ranges::all_of(keys, [&](const std::string& key) { return isFilled(row, column(key)); });
}

SheetCell SheetCell::beside(const std::string& title) const { return sheet.cell(row, title); }

void SheetCell::reject(const std::string& why) const {
    logs::error(sheet.placeOf(*this) + " " + why + "; the row is skipped");
    // `read` looks at the flag after the last column, so further bad cells of the row are reported
    // too.
    sheet.rowRejected = true;
}

int SheetCell::asInt() const {
    auto value = parseInt(text);
    // An empty cell counts as 0 without a warning, whereas the strict readings reject it.
    if (!value && !text.empty()) logs::warning(sheet.placeOf(*this) + " is no whole number; 0 is used");
    return value.value_or(0);
}

float SheetCell::asFloat() const {
    auto value = parseFloat(text);
    if (!value && !text.empty()) logs::warning(sheet.placeOf(*this) + " is no number; 0 is used");
    return value.value_or(0);
}

int SheetCell::asStrictInt() const {
    auto value = parseInt(text);
    if (!value) reject("is no whole number");
    return value.value_or(0);
}

float SheetCell::asStrictFloat() const {
    auto value = parseFloat(text);
    if (!value) reject("is no number");
    return value.value_or(0);
}

DateTime SheetCell::asStrictDate() const {
    DateTime value;
    if (!DateTime::read(text, value)) reject("is no date");
    return value;
}

glm::vec4 SheetCell::asColor() const {
    // Six digits get full opacity: "FF8000" becomes "FF8000FF".
    std::string digits = text.size() == 6 ? text + "FF" : text;
    const char* last = digits.data() + digits.size();
    uint32_t packed = 0;
    // `from_chars` stops at the first character that is no hex digit, so the end has to be reached
    // for the text to count.
    if (digits.size() != 8 || std::from_chars(digits.data(), last, packed, 16).ptr != last) {
        logs::warning(sheet.placeOf(*this) + " is no colour; white is used");
        return glm::vec4(1);
    }
    // Red sits in the highest byte: FF8000FF gives 255, 128, 0, 255, or about (1, 0.5, 0, 1).
    return glm::vec4(packed >> 24, packed >> 16 & 255, packed >> 8 & 255, packed & 255) / 255.0f;
}

void SheetCell::into(std::vector<std::string>& pieces) const { pieces = splitText(text, ','); }
