/*
 * Names the text fields of SpecialItemDetail and has Instance ask Settings for the object under
 * Path.
 */
#include "game/data/special_item_detail.h"

#include "engine/app/content.h"
#include "framework/names.h"

namespace Orvane {

// OrbDesctiption is spelt as the member is, so a rename has to change both.
FIELDS(SpecialItemDetail, GoldShowName, GoldDescription, OrbShowName, OrbDesctiption, PassPointName,
       PassPointDescription, TokenRecoverShowName, TokenRecoverShowDescription)

const SpecialItemDetail& SpecialItemDetail::Instance() { return Settings<SpecialItemDetail>(Path); }

}
