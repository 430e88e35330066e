/*
 * Holds a sheet as parsed rows and answers questions about it by row and column number. `Init`
 * fills the rows from given text or a resource, and the searches turn titles and keys into the
 * numbers that `Cell` takes. A failed search gives -1, which may be passed on to `Cell`: it reads
 * as an empty text. Problems go to the log and reading continues.
 */
#include "config/gld_base.h"
#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/data/text.h"
#include <algorithm>

void GameGldBase::Init(const std::string& pPath, const std::string& pContent) {
    All.clear();
    // Without this, a sheet loaded anew would keep quiet about rows that the former one had
    // reported.
    reportedRows.clear();
    FilePath = pPath;
    if (!pContent.empty()) return parse(pContent);

    std::string content;
    if (resources().read(pPath + ".csv", content)) parse(content);
    else logs::warning(formatText("GLD初始化传入的地址[{0}]有错误，请检查地址及文件", pPath));
}

void GameGldBase::parse(std::string_view text) {
    if (int line = firstLineNotUtf8(text))
        logs::error(formatText("{0}, line {1}: not UTF-8; the sheet is read as it stands", FilePath, line));
    CsvParser parser;
    All = parser.Parse(withoutByteOrderMark(text));
    if (parser.endedInsideQuotes())
        logs::error(formatText("{0}, row {1}: a quote is never closed; its cell takes the rest", FilePath, All.size()));
}

bool GameGldBase::hasCell(int row, int column) const {
    // The casts turn -1 into a huge number, so one comparison refuses negative indices as well.
    return size_t(row) < All.size() && size_t(column) < All[row].size();
}

const std::string& GameGldBase::Cell(int pRow, int pCol) const {
    // Static, because the function returns a reference that has to outlive the call.
    static const std::string empty;
    if (hasCell(pRow, pCol)) return All[pRow][pCol];
    if (size_t(pRow) >= All.size())
        logs::warning(formatText("GLD {0} 总行数{1}不够{2}，检查GLD：", FilePath, All.size(), pRow));
    else if (reportedRows.insert(pCol < 0 ? -1 : pRow).second)
        logs::warning(formatText("GLD {0} 第{1}行总列数{2}不够{3}，检查GLD：", FilePath, pRow, All[pRow].size(), pCol));
    return empty;
}

int GameGldBase::findColumn(const std::string& title, int row) const {
    if (size_t(row) >= All.size()) return -1;
    auto found = std::ranges::find(All[row], title);
    return found == All[row].end() ? -1 : int(found - All[row].begin());
}

int GameGldBase::GetStartColumn(const std::string& pKey, int pRow) const {
    int column = findColumn(pKey, pRow);
    // `findColumn` gives -1 for a missing row too, so the row is tested first to pick the fitting
    // warning.
    if (size_t(pRow) >= All.size()) logs::warning(FilePath + ": 注意设定的行 超过了总行数!!!");
    else if (column < 0) logs::warning(FilePath + ": " + formatText("未查找到匹配{0}的有效开始列", pKey));
    return column;
}

int GameGldBase::GetStartIndex(const std::string& pKey, int pCol) const {
    for (int row = 0; row < rowCount(); ++row)
        if (hasCell(row, pCol) && All[row][pCol] == pKey) return row;
    logs::warning(FilePath + ": " + formatText("未查找到匹配{0}的有效开始行", pKey));
    return -1;
}

int GameGldBase::GetEndIndex(int pStartIndex, int pCol) const {
    // `end` stops one past the run: with rows 3 to 5 filled, a start at 3 stops at 6 and gives 5.
    // An empty or missing start cell leaves it unmoved, which is the failure below.
    int end = pStartIndex;
    while (isFilled(end, pCol)) ++end;
    if (end > pStartIndex) return end - 1;
    logs::error(FilePath + ": " + formatText("开始行{0}未查找到列{1}匹配的有效开始行", pStartIndex, pCol));
    return -1;
}

float ComParse::ToFloat(const std::string& pString) { return parseFloat(pString).value_or(0); }
// "35%" loses its sign and reads as 35.
int ComParse::PercentToInt(const std::string& pString) { return parseInt(replaceText(pString, "%", "")).value_or(0); }
