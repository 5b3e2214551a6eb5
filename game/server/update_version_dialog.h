#pragma once

#include "framework/names.h"

namespace Orvane {

class UpdateVersionDialog {
public:
    static void Show();
};

}
