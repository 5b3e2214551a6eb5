/*
 * Lists the fields of the notice messages; GetInformationDetailResponse has no ID, so the caller
 * must remember which notice it asked for.
 */
#include "game/data/server/information.h"

namespace Orvane::Server {

FIELDS(InformationTitleData, ID, Title, ImageURL, InformationType, StartDate)
FIELDS(GetInformationListRequest, InformationID)
FIELDS(GetInformationListResponse, BASE(FromServer), InformationTitles)
FIELDS(GetInformationDetailRequest, InformationID)
FIELDS(GetInformationDetailResponse, BASE(FromServer), Title, Body, InformationType, StartDate, SceneType,
       SceneParameter)

}
