#pragma once
#include "refit/kings/blend_popup.h"
#include "refit/kings/king_list.h"
#include "tutorial/guided_lesson.h"

/// Two lessons in the yard on king cars. Nothing starts the full one; the short one follows the starter pack.
class KingCarLessons : public GuidedLesson {
public:
    static inline Ref<KingCarLessons> Instance;

    Routine StartFtue() override { co_await ShowCarKingFtue(); }
    void onCreate() override;

private:
    Routine ShowCarKingFtue();
    Routine ShowCarKingFtueByStarterPack();

    Routine openList(std::string line);
    Routine rollTo(Ref<GameCarKingItem> entry, float time);
    Routine openEntry(Ref<GameCarKingItem> entry);
    Routine fillSlots();
    Routine admire();
    Ref<GameCarKingItem> entryOf(const std::string& key) const;
    void giveUp();

    Ref<GameCarKingListPopup> list;
    Ref<GameCarKingBlendPopup> blend;
    bool shortOneIsDue = false;  ///< it waits for its turn, or has had it
};
