#include "game/run/team_feats.h"

#include <algorithm>
#include <set>

#include "engine/core/numbers.h"
#include "engine/core/text.h"

namespace Orvane {

namespace {

constexpr Feat All[] = {Feat::Damage, Feat::Felled, Feat::Rush, Feat::Found};

}

double TeamFeats::Sum(int member, Feat feat) const
{
    const auto his = _sums.find(member);
    if (his == _sums.end()) return 0;
    const auto sum = his->second.find(feat);
    return sum == his->second.end() ? 0 : sum->second;
}

std::map<int, TeamFeats::Honour> TeamFeats::HonoursOf(const std::vector<int>& members) const
{
    struct Claim {
        double share;  // of what all did of it
        int member;
        Feat feat;
    };
    std::vector<Claim> claims;
    for (const auto feat : All) {
        double whole = 0;
        for (const int member : members) whole += Sum(member, feat);
        for (const int member : members) {
            claims.push_back({whole > 0 ? Sum(member, feat) / whole : 0, member, feat});
        }
    }
    std::ranges::stable_sort(claims, std::greater(), &Claim::share);
    std::map<int, Honour> honours;
    std::set<Feat> given;
    for (const auto& [share, member, feat] : claims) {
        if (honours.contains(member) || given.contains(feat)) continue;
        honours[member] = {feat, ToInt32(Sum(member, feat))};
        given.insert(feat);
    }
    // Without a boss there is no rush. Better two for the same than somebody who has done nothing.
    for (auto& [member, honour] : honours) {
        const auto best = std::ranges::find(claims, member, &Claim::member);
        if (honour.Amount < 1) honour = {best->feat, ToInt32(Sum(member, best->feat))};
    }
    return honours;
}

std::string TextOf(const TeamFeats::Honour& honour)
{
    if (honour.Amount < 1) return "完走";
    switch (honour.Feat) {
        case Feat::Damage:
            return "こうげき\n" + FormatNumber(honour.Amount, "N0");
        case Feat::Felled:
            return Format("たおした敵\n{0}体", honour.Amount);
        case Feat::Rush:
            return "ラッシュ\n" + FormatNumber(honour.Amount, "N0");
        case Feat::Found:
            return Format("ひろいもの\n{0}こ", honour.Amount);
    }
    return {};
}

}
