#pragma once
#include "engine/core/log.h"
#include "engine/data/afresh.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include <optional>

/// The one record of its class, read from a shipped JSON file at its first use in a launch.
template<class Record> class ShippedRecord {
public:
    explicit ShippedRecord(std::string file) : file(std::move(file)) {
        onEveryLaunch([this] { record.reset(); });
    }

    /// With the values of its class, and a report, when the file is missing or is no JSON object.
    Record& get() {
        if (record) return *record;
        std::string text;
        record.emplace();
        wasRead = resources().read(file, text) && fromJson(text, *record, file);
        if (!wasRead) logs::error(file + " is missing or cannot be read");
        return *record;
    }
    bool isReadable() {
        get();
        return wasRead;
    }

private:
    std::string file;
    std::optional<Record> record;
    bool wasRead = false;
};
