#pragma once
#include "config/csv_parser.h"
#include <set>

/// One sheet as rows of cells. Row 0 holds the titles of the columns. What is missing is reported and reads as empty.
class GameGldBase {
public:
    /// Parses `pContent` or, when that is empty, the resource `pPath` + ".csv".
    void Init(const std::string& pPath, const std::string& pContent = "");

    const std::string& Cell(int pRow, int pCol) const;
    int GetStartColumn(const std::string& pKey, int pRow) const;  ///< the first column with that text, or -1
    int GetStartIndex(const std::string& pKey, int pCol) const;   ///< the first row with that text, or -1
    int GetEndIndex(int pStartIndex, int pCol) const;             ///< the last row of a run of filled cells, or -1

    int rowCount() const { return int(All.size()); }
    bool hasCell(int row, int column) const;
    bool isFilled(int row, int column) const { return hasCell(row, column) && !All[row][column].empty(); }
    int findColumn(const std::string& title, int row) const;  ///< as GetStartColumn, for one that may well be missing

    CsvRows All;
    std::string FilePath;

private:
    void parse(std::string_view text);
    mutable std::set<int> reportedRows;  // a short row or a missing column is asked for many times, and told once
};

/// Lenient readings: what is no number gives 0.
struct ComParse {
    static float ToFloat(const std::string& pString);
    static int PercentToInt(const std::string& pString);
};
