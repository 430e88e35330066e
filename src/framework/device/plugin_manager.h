#pragma once
#include "engine/device/services.h"
#include "engine/engine.h"

enum class ProcessResult { None, ProcessSucceed, ProcessFailed, ProcessCancelled };

/// Chores of the platform: the game's page in its store, a screenshot, the way into the photo album.
class ZubPluginManager : public Component {
public:
    static inline Ref<ZubPluginManager> Instance;
    static constexpr const char* shareTexturePath = "ShareTexture.png";  ///< among the saved files
    static constexpr const char* storagePermission = "android.permission.WRITE_EXTERNAL_STORAGE";
    static constexpr const char* neverReadPermissionKey = "readPermissionKey";

    std::string gameAppId;
    SETTING(std::string, cacheFolder);  ///< for screenshots; the user's own cache unless set
    ProcessResult mProcessResult = ProcessResult::None;
    std::string targetImagePath;
    std::shared_ptr<Sprite> curPickedTex;

    std::string gameUrl() const;
    /// Tells the path of the picture, or an empty one when none could be taken or written.
    Routine saveScreenshotToSDCard(std::function<void(std::string)> completionHandler);
    /// Asks for the storage permission if need be, then hands over `curPickedTex`.
    Routine ProcessPickImageByAlbum(std::function<void(std::shared_ptr<Sprite>)> pAction);
    Routine TestPermissionUni();  ///< the same question alone; the log tells which way it went

    // The album's answers.
    void PhotoAlbumImagePicked(const std::string& pPath);
    void PhotoAlbumImagePickCancelled() { mProcessResult = ProcessResult::ProcessCancelled; }

    void onCreate() override;

private:
    Routine askForStorage();
};
