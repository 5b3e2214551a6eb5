/*
 * Turns enemy rows into the enemy models that fights use. For each row, GetModels first resolves
 * the skill patterns, then gathers the skills those patterns name, and only then moves the
 * patterns into the enemy, so the order of these steps matters. Boss behaviour and item drops are
 * built separately from the same row. A missing pattern or drop lists of unequal length are logged
 * and skipped over, while unknown labels and missing drop values throw. The last methods answer
 * questions about a finished model: its attributes in order, and the patterns that fit a given
 * state.
 */
#include "game/data/models/enemy.h"

#include <unordered_set>

#include "engine/core/log.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_tables.h"
#include "game/data/models/skill_filling.h"
#include "game/data/tables/enemy_tables.h"

namespace Orvane::Models {

namespace {

// Turns a comma-separated list of labels into a bit mask. A blank list gives None, and naming a
// label twice changes nothing, since the bits are merged with OR. An unknown label throws, with
// the whole list in the message.
EnemySkillPattern::LotteryGroupType GroupsOf(const std::string& labels)
{
    // The place of a label is its bit number, so this order must match the values of
    // LotteryGroupType. For example, "近距離ループ通常,怒り通常" has places 1 and 8, which gives 2 + 256 =
    // 258: Infight_Loop_Normal and Anger_Normal.
    static constexpr std::string_view all[] = {
        "近距離初動通常",   "近距離ループ通常", "近距離初動暴走",   "近距離ループ暴走", "遠距離初動通常",
        "遠距離ループ通常", "遠距離初動暴走",   "遠距離ループ暴走", "怒り通常",         "怒り暴走",
    };
    if (IsBlank(labels)) return EnemySkillPattern::None;
    int groups = 0;
    for (const auto& label : Split(labels, ",")) {
        const auto* found = std::find(std::begin(all), std::end(all), label);
        if (found == std::end(all)) throw ArgumentException("Importer Pattern 抽選グループ指定範囲外:" + labels);
        groups |= 1 << (found - std::begin(all));
    }
    return static_cast<EnemySkillPattern::LotteryGroupType>(groups);
}

// Unlike the groups, the order has no default: an empty label throws like an unknown one.
EnemySkillPattern::OrderType OrderOf(const std::string& label)
{
    if (label == "順序通り") return EnemySkillPattern::OrderType::Ordered;
    if (label == "シャッフル") return EnemySkillPattern::OrderType::Shuffled;
    throw ArgumentException("Importer Pattern 抽選グループ指定範囲外:" + label);
}

// Bundles the lookups that the helpers below share. It holds references only, so the catalogues
// must outlive it.
struct EnemyTables {
    const SkillCatalogue& skills;
    const EnemySkillCatalogue& enemySkills;
    const EnemySkillPatternCatalogue& patterns;
    const BossEnemyCatalogue& bosses;
    const ItemCatalogue& items;
};

// Resolves the pattern ids of a row in their listed order. An id without a pattern is logged and
// dropped, so the enemy keeps its other patterns; an empty id is dropped silently.
std::vector<EnemySkillPattern> PatternsOf(const EnemyCatalogue::EnemyMasterData& row, const EnemyTables& tables)
{
    std::vector<EnemySkillPatternCatalogue::MasterData> rows;
    for (const auto& id : Split(row.SkillPatterns, ",")) {
        if (const auto* pattern = tables.patterns.GetMaster(id)) {
            rows.push_back(*pattern);
        } else if (!id.empty()) {
            LogFault("EMYCatalogue", row.ID, "it lacks its pattern " + id);  // which may have been left out itself
        }
    }
    return MakeEach("ESPCatalogue", rows, [&](const auto& pattern) {
        const auto skills = Split(pattern.SkillIDs, ",");
        // Checks each skill id before the pattern is made. SkillsOf relies on this when it
        // dereferences the same lookup without a test.
        for (const auto& id : skills) Need(tables.enemySkills.GetMaster(id), id);
        return EnemySkillPattern{GroupsOf(pattern.LotteryGroup), pattern.Weight, skills, OrderOf(pattern.Order),
                                 pattern.SkillInterval};
    });
}

// Collects each skill once, in the order of first use, however many patterns share it: patterns
// with S1, S2 and S2, S3 give S1, S2, S3.
std::vector<EnemySkillData> SkillsOf(const std::vector<EnemySkillPattern>& patterns, const EnemyTables& tables)
{
    std::vector<EnemySkillData> skills;
    // The views point into the SkillIDs of the patterns, so those must not change or move while
    // this set is in use.
    std::unordered_set<std::string_view> known;
    for (const auto& pattern : patterns) {
        for (const auto& id : pattern.SkillIDs) {
            if (!known.insert(id).second) continue;
            const auto& row = *tables.enemySkills.GetMaster(id);
            const auto skill = std::make_shared<SkillData>();
            FillSkill(row, *skill);
            skills.push_back({skill, row.SkillTemplateName, row.AttackParamName});
        }
    }
    return skills;
}

std::shared_ptr<const BossEnemy> BossOf(const EnemyCatalogue::EnemyMasterData& row, const EnemyTables& tables)
{
    // Only an id that contains "BEN" names a boss; other text, or none, marks an ordinary enemy
    // and gives null. Once the id looks like a boss, its row is required.
    if (row.BossEnemyID.find("BEN") == std::string::npos) return nullptr;
    const auto& boss = Need(tables.bosses.GetMaster(row.BossEnemyID), row.BossEnemyID);
    using EtcHelper::FrameToSecond;
    // The rate is stored in ten-thousandths, so 5000 becomes 0.5; the cast comes first to keep the
    // division from dropping the fraction. State times are stored in frames and converted to
    // seconds.
    BossEnemy info{.InsanityHPRate = static_cast<float>(boss.InsanityHPRate) / 10000,
                   .NormalInfightStateTime = FrameToSecond(boss.NormalInfightStateFrame),
                   .InsanityInfightStateTime = FrameToSecond(boss.InsanityInfightStateFrame),
                   .NormalOutrangeStateTime = FrameToSecond(boss.NormalOutrangeStateFrame),
                   .InsanityOutrangeStateTime = FrameToSecond(boss.InsanityOutrangeStateFrame),
                   .AngerMaxValue = boss.AngerMaxValue,
                   .ShieldCount = boss.ShieldCount,
                   .ShieldDurability = boss.ShieldDurability};
    for (const auto& text : Ids(boss.AttributeTransitions)) {
        info.AttributeTransitions.push_back(BossEnemy::GetAttribute(text));
    }
    return std::make_shared<const BossEnemy>(std::move(info));
}

// Reads three parallel lists, matched by place. Ids and weights must be equally long, or the enemy
// gets no drops at all; the values may be longer, and their surplus is ignored.
std::vector<DropItemData> DropsOf(const EnemyCatalogue::EnemyMasterData& row, const EnemyTables& tables)
{
    const auto ids = Split(row.DropItemIDs, ",");
    const auto values = Split(row.DropItemValues, ",");
    const auto weights = Split(row.DropItemWeights, ",");
    if (ids.size() != weights.size()) {
        LogFault("EMYCatalogue", row.ID, "DropItemIDsとDropItemWeightsの数が合っていません。");
        return {};
    }
    std::vector<DropItemData> drops;
    for (std::size_t i = 0; i < ids.size(); ++i) {
        // A place with neither id nor weight is a gap and adds nothing. An empty id with a weight
        // is kept with a null item, as it takes its share of the draw; its value must still be
        // present.
        if (ids[i].empty() && weights[i].empty()) continue;
        if (i >= values.size()) throw ArgumentException("fewer DropItemValues than DropItemIDs");
        drops.push_back({ids[i].empty() ? nullptr : Need(tables.items.GetItem(ids[i]), ids[i]),
                         ParseNumber<int>(values[i]), ParseNumber<int>(weights[i])});
    }
    return drops;
}

}

ModelList<Enemy> Enemy::GetModels(const MasterTables& tables, const ModelList<Skill>& skills,
                                  const ItemCatalogue& items)
{
    const EnemyTables all{tables.Get<SkillCatalogue>(), tables.Get<EnemySkillCatalogue>(),
                          tables.Get<EnemySkillPatternCatalogue>(), tables.Get<BossEnemyCatalogue>(), items};
    const auto& rows = tables.Get<EnemyCatalogue>().Enemies;
    return ShareEach<Enemy>("EMYCatalogue", rows, [&](const auto& row, Enemy& enemy) {
        enemy.Name = row.Name;
        enemy.Alias = row.Alias;
        enemy.Attributes = row.Attributes;
        enemy.ATK = row.ATK;
        enemy.DEF = row.DEF;
        enemy.HP = row.HP;
        enemy.TemplateID = row.TemplateID;
        enemy.WeaponType = row.WeaponType;
        enemy.Score = row.Score;
        // Each of the three fields names a group, which can add several skills. These are the
        // models already in the given list, whereas SkillsOf fills new ones from the enemy's own
        // skill table.
        for (const auto* group : {&row.SkillPassive1, &row.SkillPassive2, &row.SkillPassive3}) {
            for (const auto* skill : all.skills.GetMastersByGroupID(*group)) {
                enemy.PassiveSkills.Skills.push_back(skills.Find(skill->ID));
            }
        }
        auto patterns = PatternsOf(row, all);
        // Must come before the next line, which moves the patterns away.
        enemy.Skills = SkillsOf(patterns, all);
        enemy.SkillPatterns = EnemySkillPatterns(std::move(patterns));
        enemy.BossInfo = BossOf(row, all);
        enemy.DropItems = DropsOf(row, all);
    });
}

std::vector<Attributes> Enemy::GetAttributeSequence() const
{
    std::vector<Models::Attributes> sequence{Attributes};
    if (BossInfo) {
        const auto& next = BossInfo->AttributeTransitions;
        sequence.insert(sequence.end(), next.begin(), next.end());
    }
    return sequence;
}

// A pattern must have all the asked bits, not just one: a mask of 3 matches 1 but not 5. Asking
// for None therefore returns every pattern. The results are copies.
std::vector<EnemySkillPattern> EnemySkillPatterns::GetPatterns(EnemySkillPattern::LotteryGroupType groups) const
{
    std::vector<EnemySkillPattern> found;
    for (const auto& pattern : _patterns) {
        if ((pattern.LotteryGroup & groups) == groups) found.push_back(pattern);
    }
    return found;
}

Attributes BossEnemy::GetAttribute(std::string_view text)
{
    // The place found is cast straight to Attributes, so the order of these names must follow the
    // enum.
    static constexpr std::string_view names[] = {"火", "水", "木", "光", "闇"};
    const auto* found = std::find(std::begin(names), std::end(names), text);
    return static_cast<Attributes>(found - std::begin(names));  // behind the last: nothing
}

}
