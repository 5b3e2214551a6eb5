/*
 * Describes the article types and reads them from text. Deserialize takes the array under "List"
 * and turns it into typed entries, and GetDataByJson then drops entries by their Platform number.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/date_time.h"
#include "engine/core/json.h"
#include "game/data/layout_data.h"

// Articles that the account service keeps as texts: {"List": [...]}.
namespace Orvane {

// The order of the numbers matters, as GetDataByJson compares them: 0 and 1 stay, 2 and anything
// above it is dropped.
ENUM(TargetPlatform, All = 0, Android = 1, iOS = 2)

struct TitleDataBase {
    TargetPlatform Platform = {};
};

ENUM(NoticeCategory, Notice = 0, Maintenance = 1, Update = 2)

struct NoticeData : TitleDataBase {  // "NOTICE_JSON"
    std::string UniqueID;
    NoticeCategory Category = {};
    LayoutData Article;
    std::string Target;
    // The type is written with its namespace because the member has the same name and hides it
    // inside this struct.
    engine::DateTime DateTime;
    std::string Title;
    std::string Destination;
};

struct GachaDetailData : TitleDataBase {  // "GACHA_DETAIL_JSON"
    LayoutData Article;
    std::string GachaID;
};

// The numbers are not continuous: 9 is left free, so they can't serve as a plain index.
ENUM(OthersCategory, CopyRight = 0, Credit = 1, TermOfService = 2, PrivacyPolicy = 3, LegalRepresentation = 4,
     PurchaseInformation = 5, Maintenance = 6, FundSettlement = 7, SpecifiedCommercialTransaction = 8,
     RightsNotation = 10)

struct OthersData : TitleDataBase {  // "OTHERS_JSON"
    OthersCategory Category = {};
    LayoutData Article;
    DateTime UpdateDate;
};

namespace AllTitleDataBase {

template<class T> std::vector<T> Deserialize(std::string_view jsonString)
{
    return FromJson<std::vector<T>>(Json::Parse(jsonString, "title data")["List"], "title data");
}

// Without the articles that are meant for the other platform alone.
template<class T> std::vector<T> GetDataByJson(std::string_view jsonString)
{
    auto articles = Deserialize<T>(jsonString);
    std::erase_if(articles, [](const T& article) { return article.Platform >= TargetPlatform::iOS; });
    return articles;
}

}

}
