#pragma once
#include "core/popup_queue.h"
#include "engine/engine.h"

class ZubPopupBase;

/// Opens popups by the path of their template and knows which are open.
///     auto popup = ZubDialogManager::CreatePopup<GameCarBarnShowCarPopup>("_Popup/GameCarBarnShowCarPopup");
///     popup->SelfCarData = car;                // it starts in the next frame
///     co_await gone(popup);
///     co_await gone(openPopup("_Popup/GameStorePopup"));      // of another room
class ZubDialogManager : public Component {
public:
    static inline Ref<ZubDialogManager> Instance;
    BIND(Node, PopupRoot);

    /// Where popups, tips and flying icons go. It outlives scenes; before the game has begun, it is the scene.
    static Node* uiParent();

    /// With `pNoParent` the popup belongs to the scene and goes with it. A missing template is reported,
    /// and the result is an empty object that lasts to the end of the frame: nobody waits for it for long.
    static Ref<Node> CreateNewDialog(const std::string& pPath, bool pNoParent = false, bool pAddToList = true);
    template<class T> static Ref<T> CreatePopup(const std::string& pPath, bool pNoParent = false) {
        return CreateNewDialog(pPath, pNoParent)->find<T>();
    }
    static void AddToDialogList(Node* pPopup);

    static bool hasPopup() { return !existPopupList().empty(); }  ///< also while one pops in or out
    static const RefList<ZubPopupBase>& existPopupList();         ///< the oldest first
    /// Until nothing lies over that popup, or over the room. While either comes up, the bars above still answer, and
    /// what they open would hide whatever begins then.
    static Wait uncovered(Ref<ZubPopupBase> popup = nullptr);

    /// Opens the entry of the highest order that may open now, if any, and takes it from the queue.
    static void serveQueue(std::vector<ZubPopQue>& queue);

    void onCreate() override;

private:
    static inline ClassWide<RefList<ZubPopupBase>> openPopups;
};

inline Ref<Node> openPopup(const std::string& path) { return ZubDialogManager::CreateNewDialog(path); }
