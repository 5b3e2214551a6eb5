/*
 * Lists the fields of each article type by name, with the shared Platform taken in through the
 * base.
 */
#include "game/state/title_data.h"

namespace Orvane {

FIELDS(TitleDataBase, Platform)
FIELDS(NoticeData, BASE(TitleDataBase), UniqueID, Category, Article, Target, DateTime, Title, Destination)
FIELDS(GachaDetailData, BASE(TitleDataBase), Article, GachaID)
FIELDS(OthersData, BASE(TitleDataBase), Category, Article, UpdateDate)

}
