#pragma once
#include "core/activities/fireworks.h"
#include "events/fireworks/firework.h"
#include "framework/widgets/relays.h"
#include "rewards/refill_bars.h"

/// The cart of rockets in the yard, "GoldenLandoverFirework": it shows the charges, launches, and gives two guides.
class GameGoldenLandover2022TapHandler : public RefillBar, public Fireworks {
public:
    static inline Ref<GameGoldenLandover2022TapHandler> Instance;

    BIND(Node, PlayAnim);  ///< all that is seen of it
    BIND(Node, Cart, Muzzle);
    BIND_LIST(Node, Rocket);  ///< one for each charge
    BIND(GameTappedHandler, Launcher);

    void PlayEffect();  ///< a launch, if there is a charge and the sky is free
    bool isBurning() const { return FireworkPrefab && FireworkPrefab->isBurning(); }

    void onCreate() override;
    void onFrame() override;

private:
    int count() const override;
    int capacity() const override;
    int shownMaximum() const override { return capacity(); }
    RefillState refill() override { return Fireworks::refill(); }

    void checkWhetherItWorks();
    void UpdateUiState();
    void clearBurntOutFirework();
    Routine beckon();

    Routine StartFtue();
    Routine StartFtue2();
    Routine bringCameraHome();

    Ref<Firework> FireworkPrefab;
    bool works = false;
    bool m_InFtue = false;      ///< the first guide has run, or waits for its turn
    double AvailableTimer = 0;  ///< game time of the next `checkWhetherItWorks`
};
