/*
 * Walks through a text held in memory, one line at a time, by moving a single offset forward.
 * Dictionary and CSV reading both draw their lines from `ReadLine`, so they go on from wherever
 * the last call stopped. A CSV record may take several lines.
 */
#include "config/byte_reader.h"
#include "config/csv_parser.h"
#include "engine/data/text.h"

static std::string withLineBreaks(std::string_view text) { return replaceText(text, "\\n", "\n"); }

// The difference of the two sizes is the length of the mark: 3 with a UTF-8 mark in front,
// otherwise 0.
GameByteReader::GameByteReader(std::string bytes)
    : mBuffer(std::move(bytes)), mOffset(mBuffer.size() - withoutByteOrderMark(mBuffer).size()) {}

// Skipping drops leading control bytes, line breaks and tabs included. Without the cast, bytes of
// non-ASCII letters could count as negative and be skipped too.
std::optional<std::string> GameByteReader::ReadLine(bool skipEmptyLines) {
    while (skipEmptyLines && canRead() && static_cast<unsigned char>(mBuffer[mOffset]) < 0x20) ++mOffset;
    if (!canRead()) return std::nullopt;
    size_t from = mOffset;
    while (canRead() && mBuffer[mOffset] != '\r' && mBuffer[mOffset] != '\n') ++mOffset;
    return mBuffer.substr(from, mOffset++ - from);
}

TextTable GameByteReader::ReadDictionary() {
    TextTable table;
    while (auto next = ReadLine()) {
        std::string_view line = *next;
        size_t sign = line.find('=');
        // The first sign cuts the line: "a=b=c" gives key "a" and value "b=c", while "a=" is
        // skipped.
        if (line.starts_with("//") || sign == line.npos || sign == 0 || sign + 1 == line.size()) continue;
        table[std::string(trimText(line.substr(0, sign)))] = withLineBreaks(trimText(line.substr(sign + 1)));
    }
    return table;
}

GameBetterList<std::string>* GameByteReader::ReadCSV() {
    mTemp.Clear();
    auto record = ReadLine();
    if (!record) return nullptr;
    CsvParser parser;
    // `Parse` starts from nothing at each call, so the loop below hands it the whole record again,
    // one line longer.
    CsvRows rows = parser.Parse(*record);
    while (parser.endedInsideQuotes() && canRead()) {
        *record += "\n" + *ReadLine(false);
        rows = parser.Parse(*record);
    }
    for (auto& field : rows.front()) mTemp.Add(withLineBreaks(replaceText(field, "\r\n", "\n")));
    return &mTemp;
}
