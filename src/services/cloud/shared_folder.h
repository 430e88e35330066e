#pragma once
#include "services/cloud/parcel.h"

/// The folder that machines share, as the courier finds it. Others write there too: it reads only plain files, and
/// follows no link. It never makes the folder, since one that is missing may be a disk that is not mounted.
struct SharedFolder {
    static constexpr const char *yes = "yes", *no = "no";

    std::string path;

    /// Carries out an order, and answers "yes" and what was asked for, or "no":
    ///     look                         can files be read and written here?
    ///     list ENDING                  the names of all plain files with that ending
    ///     read FILE                    its bytes
    ///     mark FILE                    the checksum of its bytes, or a word for none
    ///     remove FILE
    ///     replace GUARD MARK [DRAFT FILE BYTES]...
    /// The last puts all files in place in their order, if the guard still has that mark: another machine may have
    /// written since the game looked.
    Parcel answer(const Parcel& order) const;

private:
    std::string pathOf(const std::string& file) const { return path + "/" + file; }
    std::optional<std::string> read(const std::string& file) const;
    std::string markOf(const std::string& file) const;
    std::optional<Parcel> list(const std::string& ending) const;
    bool replace(const Parcel& order) const;
};
