#pragma once

namespace Orvane {

int ClearCountWithoutTutorial();

// Has run the tutorial and hardly anything since. He is told one thing at a time.
bool IsNewcomer();

}
