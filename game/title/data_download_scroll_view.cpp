/*
 * Names the tips view's fields, its base CellViewBase included.
 */
#include "game/title/data_download_scroll_view.h"

namespace Orvane {

FIELDS(DataDownloadScrollView, BASE(CellViewBase), Scroller, OriginalTemplate, ChangePageTime)

}
