#pragma once

#include <memory>

#include "game/run/objects/gimmick.h"

namespace Orvane {

namespace Models {
struct Trap;
}

// A danger that has a file of its own. What it does to who touches it stands beside it on its template.
class Trap : public Gimmick {
public:
    std::shared_ptr<const Models::Trap> Master;

    void Initialize(std::shared_ptr<const Models::Trap> master);

protected:
    using Gimmick::Initialize;
};

// One that stands fast on the course, and outlasts every blow.
class ImmortalTrap : public Trap {
public:
    void Initialize() override;
};

}
