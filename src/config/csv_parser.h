#pragma once
#include <string>
#include <string_view>
#include <vector>

using CsvRows = std::vector<std::vector<std::string>>;

/// Cuts CSV text into rows of cells. Nothing is trimmed; an empty line is a row without cells.
/// A line break inside quotes becomes CR LF in its cell.
class CsvParser {
public:
    static constexpr char CommaCharacter = ',', QuoteCharacter = '"';

    CsvRows Parse(std::string_view text);
    /// The last parse found a quote that was never closed, so its last cell holds the rest of the text.
    bool endedInsideQuotes() const { return state == QuotedValueState; }

private:
    enum ParserState { LineStartState, ValueStartState, ValueState, QuotedValueState, QuoteState };

    /// What one parse has gathered so far.
    struct ParserContext {
        std::string _currentValue;
        std::vector<std::string> _currentLine;
        CsvRows _lines;

        void AddChar(char character) { _currentValue += character; }
        void AddValue();
        void AddLine();
        CsvRows GetAllLines();
    };

    // Each gives the next state.
    ParserState AnyChar(char character);
    ParserState Comma();
    ParserState Quote();
    ParserState EndOfLine();

    ParserState state = LineStartState;
    ParserContext context;
};

/// The parser's front.
struct CsvParser2 {
    bool TrimTrailingEmptyLines = false;  ///< drops the rows at the end whose cells are all empty
    size_t MaxColumnsToRead = 0;          ///< 0 means 1000

    static CsvRows Parse(std::string_view input) { return CsvParser().Parse(input); }
    CsvRows parseWithSettings(std::string_view input) const;
};
