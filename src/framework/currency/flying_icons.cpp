/*
 * Flies pictures across the screen for rewards, without touching any amount. A burst makes its
 * icons in one go and staggers them by delays; for each icon, the end of one tween calls the next
 * stage: scatter, flight, removal. The quick variant enters that chain at the flight. The star has
 * no such chain: it is set up first and starts by itself in its first frame.
 */
#include "framework/currency/flying_icons.h"
#include "core/zub_keys.h"
#include "framework/popups/dialog_manager.h"
#include "framework/sound/sound_manager.h"

COMPONENT(ComFlyIconTool);
COMPONENT(ComFlyStarTool);

namespace {
float drawFrom(vec2 range) { return world().random.between(range.x, range.y); }
}

Ref<ComFlyIconTool> ComFlyIconTool::makeIcon(const std::string& icon, vec2 from, vec2 to) {
    auto made = create<ComFlyIconTool>("ComFlyIconTool", ZubDialogManager::uiParent());
    made->IconImage->sprite = ZubKeys::GetCurrencyIcon(icon, "s");
    made->StartPos = from;
    made->EndPos = to;
    ui::setPlace(&made->node(), from);
    return made;
}

void ComFlyIconTool::FlyIcon(const std::string& pIcon, vec2 pStartPos, vec2 pEndPos) {
    playSound("_Sounds/Collectrewards", 0.3f);
    auto first = makeIcon(pIcon, pStartPos, pEndPos);  // it knows the template's numbers
    RefList<ComFlyIconTool> burst{first};
    // The draw is cut to a whole number, 12.7 to 12, and the first icon counts towards it. That
    // one exists already, so at least one flies whatever the range.
    for (int count = int(drawFrom(first->AppearAmountVec)); std::ssize(burst) < count;)
        burst.push_back(makeIcon(pIcon, pStartPos, pEndPos));
    for (size_t index = 0; index < burst.size(); ++index) {
        burst[index]->AppearDelayTime = first->AppearDuration * float(index);
        burst[index]->StartFly();
    }

    // A share of 0.5 among 12 icons resizes 6 of them.
    int resized = int(drawFrom(first->IconScalePercent) * float(burst.size()));
    for (; resized > 0 && !burst.empty(); --resized) {
        auto drawn = burst.begin() + world().random.whole(0, int(burst.size()));
        (*drawn)->IconImage->node().scale = vec3(drawFrom(first->IconScaleVec));
        // Drawn icons leave the list, so none is picked twice; they fly on all the same.
        burst.erase(drawn);
    }
}

void ComFlyIconTool::FlyIconNative(const std::string& pIcon, vec2 pStartPos, vec2 pEndPos) {
    playSound("_Sounds/money");
    for (int index = 0; index < 5; ++index) {
        auto icon = makeIcon(pIcon, pStartPos, pEndPos);
        // Without the scattering stage, the wait goes into the flight: the icons lie at the start,
        // and with the default spacing the fifth leaves after 4 * 0.075 = 0.3 seconds.
        icon->MoveDelayTime = icon->AppearDuration * float(index);
        icon->OnAppearFinished();
    }
}

Ref<ComFlyIconTool> ComFlyIconTool::Create(const std::string& pType, Node* pParent) {
    // optional: a kind may have a flight of its own
    return create<ComFlyIconTool>("ComFlyIconTool_" + pType, pParent);
}

void ComFlyIconTool::StartFly() {
    ui::setPlace(&node(), StartPos);
    vec2 aside{drawFrom({-scatter.x, scatter.x}), drawFrom({-scatter.y, scatter.y})};
    ui::flyTo(&node(), StartPos + aside, AppearTime, AppearType).delay(AppearDelayTime).then([this] {
        OnAppearFinished();
    });
}

void ComFlyIconTool::OnAppearFinished() {
    ui::flyTo(&node(), EndPos, MoveTime, MoveType).delay(MoveDelayTime).then([this] { OnAnimComplete(); });
}

void ComFlyIconTool::OnAnimComplete() {
    if (DestoryOnEnd) node().destroy();
}

Ref<ComFlyStarTool> ComFlyStarTool::Create(Node* pParent) { return create<ComFlyStarTool>("ComFlyStarTool", pParent); }

Ref<ComFlyStarTool> ComFlyStarTool::FlyIcon(vec2 pStartPos, vec2 pEndPos, float pDelayTime, float pMoveTime) {
    playSound("_Sounds/complete");
    auto star = Create(ZubDialogManager::uiParent());
    star->StartPos = pStartPos;
    star->EndPos = pEndPos;
    star->MoveDelayTime = pDelayTime;
    star->MoveTime = pMoveTime;
    // Nothing shows until the first frame sets the scale, which leaves the caller time for
    // SetIcon.
    star->IconImage->node().scale = vec3(0);
    ui::setPlace(&star->node(), pStartPos);
    return star;
}

void ComFlyStarTool::SetIcon(const std::string& pPath, vec3 pScale) {
    IconImage->sprite = pPath;
    IconImage->setNativeSize();
    FromScale = ToScale = pScale;
}

void ComFlyStarTool::onFirstFrame() {
    Node* icon = &IconImage->node();
    selfParticle->show();
    if (UseScaleAppear) scaleTo(icon, FromScale, 0.2f, Ease::backOut);
    else icon->scale = FromScale;
    // Same delay and duration as the flight, so the final size is reached on arrival.
    scaleTo(icon, ToScale, MoveTime, MoveType).delay(MoveDelayTime);
    ui::flyTo(&node(), EndPos, MoveTime, MoveType).delay(MoveDelayTime).then([this] {
        if (DestoryOnEnd) node().destroy();
    });
}
