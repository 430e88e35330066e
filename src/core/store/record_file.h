#pragma once
#include <functional>
#include <string>

/// Hands a saved file's text to `read`, which tells whether it could use it. A file that is missing, or unreadable and
/// then kept aside, is begun anew with `emptyRecord`; the result is then false.
bool openRecordFile(const std::string& name, const std::string& emptyRecord,
                    const std::function<bool(const std::string&)>& read);

/// Replaces the file and tells the cloud.
void saveRecordFile(const std::string& name, const std::string& json);
