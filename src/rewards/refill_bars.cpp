/*
 * Draws counters that refill over time, as a row of cells with an optional number, progress bar
 * and countdown. A change of the count redraws the cells, while a timed step in between asks the
 * refill for its state and moves the unit that is being filled. The base class does the drawing;
 * its subclasses supply the numbers, from a named energy or from the lives of the refit race.
 */
#include "rewards/refill_bars.h"
#include "core/events.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/widgets/ui_layer.h"

COMPONENT(ZubPowerItem);
COMPONENT(GameLifeItem);
COMPONENT(ZubPowerBarControl);
COMPONENT(GameLifeControl);

// With a count of 2 and a capacity of 4, cells 0 and 1 are full, cell 2 pulses, cell 3 is empty
// and later ones are hidden.
void RefillCell::UpdateState(int count, int capacity) {
    int index = SelfIndex();
    node().show(index < capacity);
    // The fill of the cell at the count is left alone, since onFrame sets it from the refill's
    // progress.
    if (index != count) FillImage->fill = index < count ? 1 : 0;
    bool filling = index == count && index < capacity;
    // A pulse that already runs is kept, as a restart on an update would make it jump.
    if (filling == pulse.running()) return;
    pulse.cancel();
    FillImage->alpha = 1;
    if (filling) pulse = fadeTo(FillImage, 0.5f, 0.6f, Ease::sineInOut).repeat(true);
}

void RefillBar::UpdateLifeState() {
    for (auto& cell : node().findAll<RefillCell>()) cell->UpdateState(count(), capacity());
    if (ValueText) ValueText->text = formatText("{0}/{1}", count(), shownMaximum());
    // Full is measured by the shown maximum, which can differ from the capacity that the cells
    // follow.
    const bool full = count() >= shownMaximum();
    if (full) UpdateProgress(1);
    if (AddMark) AddMark->show(!full);
}

void RefillBar::UpdateProgress(float progress) {
    if (ProgressBar) ProgressBar->SetProgress(progress);
}

void RefillBar::onFrame() {
    constexpr double stepTime = 0.1;
    if (Timer >= world().clocks.game) return;
    Timer = world().clocks.game + stepTime;
    RefillState state = refill();
    bool filling = state.phase == RefillState::filling;
    if (CountDown) CountDown->SetCountDownVisible(filling);
    if (state.phase == RefillState::held) return;
    UpdateProgress(state.progress);
    if (!filling) return;
    if (CountDown) CountDown->SetCountDown(float(state.secondsLeft));
    if (auto cell = node().findAll<RefillCell>()[count()]) cell->FillImage->fill = state.progress;
}

Ref<ZubPowerBarControl> ZubPowerBarControl::GetBar(const std::string& name) {
    auto found = ExistBar->find(name);
    return found == ExistBar->end() ? nullptr : found->second;
}

bool ZubPowerBarControl::Add(const std::string& name, int value) {
    auto bar = GetBar(name);
    Energy::Add(bar ? bar->PowerName : name, value);
    return bool(bar);
}

void ZubPowerBarControl::onCreate() {
    // The first bar keeps the name; a later one is logged and can't be found by GetBar.
    if (GetBar(SelfName)) logs::error("There is an energy bar named " + SelfName + " already");
    else (*ExistBar)[SelfName] = this;
    ZubEvents::PowerChangeAc.add(this, [this](const std::string& power) {
        if (power == PowerName) UpdateLifeState();
    });
    ZubEvents::CurrencyForceInitAc.add(this, [this] { UpdateLifeState(); });
    if (startsHidden) after(0, [this] { node().hide(); });  // its other parts have to be created first
}

void ZubPowerBarControl::ShowAtTopLayer(int layer) {
    for (auto& part : node().findAll<ZubUiLayer>()) part->SetLayer(layer);
}

void ZubPowerBarControl::HideAtLowLayer() {
    for (auto& part : node().findAll<ZubUiLayer>()) part->SetDefaultLayer();
}

int ZubPowerBarControl::count() const { return ZubKeys::GetPower(PowerName); }
int ZubPowerBarControl::capacity() const { return ZubKeys::GetPowerCurUnlock(PowerName); }
int ZubPowerBarControl::shownMaximum() const {
    return UseLocalMax ? LocalMaxPower : ZubKeys::PowerMaxUnlocked(PowerName);
}

void GameLifeControl::onCreate() {
    Instance = this;
    LifeChangeAc.add(this, [this] { UpdateLifeState(); });
}

void GameLifeControl::onFirstFrame() {
    // Zero comes first, since UpdateLifeState touches the progress only when the lives are full.
    UpdateProgress(0);
    UpdateLifeState();
    node().show(GameData::EnableRefitRace);
}

int GameLifeControl::count() const { return GameData::CurLife; }
int GameLifeControl::capacity() const { return GameData::UnlockedLife; }
int GameLifeControl::shownMaximum() const { return GameData::MaxUnlockLife; }
