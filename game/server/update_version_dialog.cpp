#include "game/server/update_version_dialog.h"
namespace Orvane {
void UpdateVersionDialog::Show() {}
}
