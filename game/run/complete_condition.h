#pragma once

#include <memory>
#include <string>

#include "engine/rx/subscription.h"
#include "framework/names.h"

namespace Orvane {

namespace Models {
struct Section;
}
class Section;

// When a section of the course is clear, by its kind.
class ICompleteCondition {
public:
    virtual ~ICompleteCondition() = default;
    virtual bool IsCompleted() const = 0;
};

std::unique_ptr<ICompleteCondition> MakeCompleteCondition(const Section& section);

}
