/*
 * Cuts text into cells with a small state machine. `Parse` passes each character to the handler of
 * its kind, which stores it or closes a cell in the context and gives the next state. Both are
 * reset first, so a parser can be used again; the last state remains to tell of an open quote.
 */
#include "config/csv_parser.h"
#include <algorithm>
#include <utility>

CsvRows CsvParser::Parse(std::string_view text) {
    state = LineStartState;
    context = {};
    for (size_t at = 0; at < text.size(); ++at) {
        for (; at < text.size() && text[at] != '\r' && text[at] != '\n'; ++at)
            state = text[at] == QuoteCharacter ? Quote() : text[at] == CommaCharacter ? Comma() : AnyChar(text[at]);
        state = EndOfLine();
        // Steps over the CR, and the loop's own step over the LF, so the pair ends one line, not
        // two.
        if (text.substr(at).starts_with("\r\n")) ++at;
    }
    return context.GetAllLines();
}

CsvParser::ParserState CsvParser::AnyChar(char character) {
    context.AddChar(character);
    // A character after a closing quote reopens the quoted value.
    return state == QuotedValueState || state == QuoteState ? QuotedValueState : ValueState;
}

CsvParser::ParserState CsvParser::Comma() {
    if (state == QuotedValueState) return AnyChar(CommaCharacter);
    context.AddValue();
    return ValueStartState;
}

CsvParser::ParserState CsvParser::Quote() {
    // Inside a quoted value a doubled quote stands for one: the first leads to `QuoteState`, the
    // second is stored. In an unquoted value a quote is plain text.
    if (state == ValueState || state == QuoteState) return AnyChar(QuoteCharacter);
    return state == QuotedValueState ? QuoteState : QuotedValueState;
}

CsvParser::ParserState CsvParser::EndOfLine() {
    if (state == QuotedValueState) {
        context.AddChar('\r');
        return AnyChar('\n');
    }
    // An empty line gets no cell, but "a," ends in `ValueStartState` and gets its empty second
    // one.
    if (state != LineStartState) context.AddValue();
    context.AddLine();
    return LineStartState;
}

void CsvParser::ParserContext::AddValue() { _currentLine.push_back(std::exchange(_currentValue, {})); }
void CsvParser::ParserContext::AddLine() { _lines.push_back(std::exchange(_currentLine, {})); }

CsvRows CsvParser::ParserContext::GetAllLines() {
    // Something is left over here only when a quote was still open at the end.
    if (!_currentValue.empty()) AddValue();
    if (!_currentLine.empty()) AddLine();
    return std::move(_lines);
}

CsvRows CsvParser2::parseWithSettings(std::string_view input) const {
    CsvRows rows = Parse(input);
    size_t columns = MaxColumnsToRead ? MaxColumnsToRead : 1000;
    // The minimum cuts long rows without padding short ones.
    for (auto& row : rows) row.resize(std::min(row.size(), columns));
    while (TrimTrailingEmptyLines && !rows.empty() && std::ranges::all_of(rows.back(), &std::string::empty))
        rows.pop_back();
    return rows;
}
