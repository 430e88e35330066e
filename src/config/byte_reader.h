#pragma once
#include <algorithm>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

/// A list that keeps its slots when it is emptied, for results that are filled again and again.
template<class Item> struct GameBetterList {
    int size = 0;
    std::vector<Item> buffer;

    Item& operator[](int i) { return buffer[i]; }
    void Clear() { size = 0; }
    void Add(Item item) {
        if (size_t(size) == buffer.size()) AllocateMore();
        buffer[size++] = std::move(item);
    }
    void AllocateMore() { buffer.resize(std::max<size_t>(32, buffer.size() * 2)); }
};

using TextTable = std::unordered_map<std::string, std::string>;

/// Reads a UTF-8 text line by line. In values and fields, backslash and n stand for a line break.
class GameByteReader {
public:
    explicit GameByteReader(std::string bytes);

    bool canRead() const { return mOffset < mBuffer.size(); }
    std::optional<std::string> ReadLine(bool skipEmptyLines = true);
    /// All "key = value" lines that are left. Comments ("//") and other lines are skipped; the last of a key wins.
    TextTable ReadDictionary();
    /// The fields of the next CSV record, valid until the next call; null at the end.
    GameBetterList<std::string>* ReadCSV();

private:
    std::string mBuffer;
    size_t mOffset;
    static inline GameBetterList<std::string> mTemp;
};
