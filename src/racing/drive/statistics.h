#pragma once
#include "racing/drive/opponent_control.h"
#include <memory>

namespace Rundo {
/// Who sits in a car, for the lists.
struct RacerDetails {
    std::string racerName, vehicleName;
    std::string roleId;
    int carId = 0;
    std::string AvatarSprite, CarSprite;
};

/// A racer of the real race.
class Statistics : public Racer {
public:
    using Racer::Racer;

    RacerDetails racerDetails;
    std::unique_ptr<OpponentControl> driver;  ///< none while the player drives

    void AIMode();  ///< hands the car to a computer driver, unless it has one
    void DisableRacerInput();
    float respawnShare() const;  ///< of the way to being put back on the road

    void drive(float seconds) override;
    void FinishRace() override;
    bool ignoresCollisions() const override { return Racer::ignoresCollisions() || (IsPlayer && finishedRace); }

private:
    float completion() const override;
    void CheckForRespawn(float seconds) override;
    bool isStuck() const;

    float m_StuckTime = 0, m_RefreshTime = 0, m_RespawnCool = 0;
    glm::vec2 m_RecordPos{0};
};
}
