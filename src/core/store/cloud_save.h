#pragma once
#include "engine/core/class_wide.h"
#include "engine/core/event.h"
#include "engine/data/files.h"
#include <array>
#include <optional>

/// A whole game as the cloud keeps it: the key store as plain JSON, the cars, the orders, and the cars' icons.
struct CloudSave {
    static const std::array<std::string, 3> dataNames;  ///< the key store comes last
    static bool isDataName(const std::string& name);
    static bool isIconName(const std::string& name);  ///< "ico_1001000_10001.png"

    FileSet files;

    static CloudSave ofThisDevice();  ///< its data files, without the icons
    static std::vector<std::string> ownedIconNames();
    bool reads() const;  ///< all three data files are there, and each is what it should be; any thread may ask

    /// What the player has chosen and the cloud has sent, until the loading screen has cleared the old game away.
    static ClassWide<std::optional<CloudSave>> arrived;
    /// Puts that in place of this device's game, whose data files stay beside it as `NAME.replaced`. Call it within
    /// one frame, while no room is open. Without an arrival nothing changes.
    static void takeArrived();
    static inline Event<bool> takenAc;  ///< in that frame: whether the game was replaced
};
