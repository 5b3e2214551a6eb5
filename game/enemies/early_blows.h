#pragma once

#include <cstdint>

#include "framework/app/behaviour.h"

namespace Orvane {

// Until the first rush one is still getting to know a boss: no blow of his takes more of a party's life than this,
// whoever leads and however well it hits.
class EarlyBlows final : public BrindleBehaviour {
public:
    std::int32_t Soften(std::int32_t damage, std::int32_t life) const;

private:
    void OnStart() override;

    float Most = 0.25f;
    bool _isOver = false;
};

}
