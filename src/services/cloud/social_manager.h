#pragma once
#include "engine/engine.h"
#include "services/cloud/cloud_sync.h"
#include "services/cloud/errand.h"

struct Picture;

/// The cloud save. It signs in at the start, looks at the cloud once the yard is open, asks when that holds another
/// game than this device's, and from then on pushes every minute, at a pause and at the end.
class SocialManager : public Component {
public:
    enum SyncState { signInFailed = -1, signedOut, checkPending, pushing };
    enum RecordState { neverChecked, decided, askAgain };

    static inline Ref<SocialManager> Instance;
    static inline ClassWide<bool> EnableCheckState;  ///< from the first sight of the yard on, but not during a restore
    SyncState ShouldSyncState = signedOut;
    std::shared_ptr<SavedGames> cloud;  ///< the folder of the device's settings, unless set before `Login`
    SETTING(float, timeLimit, 10);      ///< real seconds for each file in the folder

    // These belong to the device, and do not travel with a save.
    static RecordState UserRecordSyncState();
    static std::string LastUploadTime();  ///< on the game clock; empty before the first

    Routine Login();

    ~SocialManager() override;
    void onCreate() override;
    void onFrame() override;

private:
    struct Pass {
        std::set<std::string> files, removals;  ///< those that were queued
        Errand<CloudPush::Result> errand;
    };
    struct Icon {
        std::string name, png;
        bool isWanted;  ///< its car is still there
        Errand<bool> errand;
    };

    void TrySaveData(const std::string& pFileName, const std::string& pContent, const Picture* pTexture2D);
    void TryDeleteData(const std::string& pFileName);
    Routine check();
    Routine ask(CloudView view);
    Routine restore(std::vector<std::string> names);
    void onRestoreEnded(bool replaced);
    void beginPushing(const std::vector<std::string>& iconsInCloud, float delay);
    Routine pushAtFrameEnd();
    void startPass();
    void endPass();
    bool sendIcon();
    void endIcon();
    Routine fetchIcons(std::vector<std::string> names);
    void pushBeforeLeaving();

    std::set<std::string> changed;   ///< data files that are to go up
    FileSet m_WaitDic;               ///< the newest icons that are to go up
    std::set<std::string> removals;  ///< icons that are to leave the cloud
    std::optional<Pass> pass;        ///< the push on its way
    std::optional<Icon> icon;        ///< the one on its way
    std::optional<CloudView> restoredView;
    bool m_InProcessData = false;  ///< a check runs, or has ended without a decision: then until the next launch
    bool sawYard = false, failing = false, iconsMayGo = false;
    double m_SaveTimer = 0;  ///< when the next pass is due, on the game clock
};
