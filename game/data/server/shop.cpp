/*
 * Lists the fields of the shop, token and pass messages; ReceivePassRewardAll has a line for its
 * request alone, since its reply is an alias of ReceivePassRewardResponse.
 */
#include "game/data/server/shop.h"

namespace Orvane::Server {

FIELDS(BuyRequest, ShopID, ItemID, Count, Receipt)
FIELDS(BuyResponse, BASE(FromServer), BASE(UserParts), TreHun, BuyCounts, Gacha, Passes, Notice)
FIELDS(RecoverTokenRequest, TokenRecoverType)
FIELDS(RecoverTokenResponse, BASE(FromServer), Orb, Status, TokenRecover)
FIELDS(ReceivePassRewardRequest, PassID, Position)
FIELDS(ReceivePassRewardResponse, BASE(FromServer), BASE(UserParts), Passes)
FIELDS(ReceivePassRewardAllRequest, PassID)
FIELDS(SkipPassTierRequest, PassID)
FIELDS(SkipPassTierResponse, BASE(FromServer), Orb, Passes)

}
