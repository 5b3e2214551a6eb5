#pragma once

#include <string>
#include <vector>

#include "engine/rx/subject.h"
#include "game/bosses/anger_point.h"

namespace Orvane {

class BossCustomizableBehaviour;

// A boss's temper. Each blow feeds it, a rush does most of all, and scents calm him; when it is full he uses his
// greatest attack. The host counts, the others follow. Who has no marker for it never gets angry.
class BossAnger {
public:
    using LendsItsFields = void;

    explicit BossAnger(BossCustomizableBehaviour& boss) : _boss(boss) {}
    void Begin();

    bool IsKnown() const { return !AngerPoints.empty(); }
    float Rate() const { return AngerRate.Value(); }  // from 0 to 1
    bool IsFull() const { return Rate() >= 1; }
    bool WillBeFull() const;  // when the rush that he bears is over
    bool IsVented() const;    // his greatest attack is what comes now

    void FeelBlow();
    void MindRush();
    void Forget() { Set(0); }
    void Follow(float rate, std::int32_t lane);  // a copy's

    // ---- Its marker
    std::int32_t Lane() const { return AngerPointPosition; }
    void GoTo(std::int32_t lane) { AngerPointPosition = lane; }
    void Show(bool isShown);
    void Hide();

private:
    int Most() const;
    void Set(int value);

    BossCustomizableBehaviour& _boss;
    std::vector<Ref<AngerPoint>> AngerPoints;  // the first one
    float onceIncreaseAngerValue = 2000;
    float restRatePerUnit = 0.2f;  // of a full gauge, for each scent
    std::string VentMotion;        // with which the greatest of what he then does begins. None: with all of it

    int IncreaseAnger = 0;  // it may be more than the gauge holds
    Property<float> AngerRate{0};
    std::int32_t AngerPointPosition = 0;
};

}
