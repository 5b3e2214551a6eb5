/*
 * Gives the label and the color that mark a kind of notice, both out of one table.
 */
#include "game/data/information_type.h"

#include "engine/core/exception.h"
#include "engine/core/text.h"

namespace Orvane {

namespace {

struct Look {
    const char* name;
    const char* color;
};

const Look& LookOf(InformationType type)
{
    // The place in the list is the number of the kind: Bug = 4 gets 不具合 and #cc0000. A new kind
    // needs its row at its own number.
    static constexpr Look looks[] = {{"お知らせ", "#1a79ff"}, {"ガチャ", "#ff5b4c"}, {"アップデート", "#ffaa00"},
                                     {"イベント", "#12b212"}, {"不具合", "#cc0000"}, {"その他", "#333333"}};
    // A negative number becomes a huge one here, so the one check below stops it too.
    const auto at = static_cast<std::size_t>(type);
    if (at >= std::size(looks)) throw ArgumentException(Format("{0}の変換処理が実装されていません", Name(type)));
    return looks[at];
}

}

std::string ConvertToCategoryName(InformationType type) { return LookOf(type).name; }

std::string ConvertToColor(InformationType type) { return LookOf(type).color; }

}
