/*
 * Builds a state record from dropdowns and number fields and sends it to the stream of the chosen
 * target. The dropdowns work by position: the number of an entry is itself the enum value or index
 * that goes into the record. Choosing a kind of state refills the parameter list from the kinds
 * table, and Apply then reads all the controls at once.
 */
#include "tools/debugger/debugger_state.h"

#include "engine/core/text.h"

namespace Orvane {

FIELDS(DebuggerState, BASE(DebuggerPanel), TargetTypeDropDown, StateTypeDropDown, ParamTypeDropDown, RangeTypeDropDown,
       TimeInput, IntervalInput, ValueInput, SuccessRateInput, ApplyButton)

namespace {

using Labels = std::vector<std::string>;

// In the order of TargetType, as Apply uses the position as index into _stateEvent.
const Labels targets{"プレイヤー", "ザコ敵", "ボス"};
// The position is cast to RangeType, so the order matters.
const Labels ranges{"パーティー全体", "パーティーメンバー"};
// The position is sent as ParamType for the two kinds that use this list: HP sends 1, for example.
const Labels params{"無し",
                    "HP",
                    "攻撃力",
                    "防御力",
                    "無属性抵抗",
                    "無属性貫通",
                    "火属性抵抗",
                    "火属性貫通",
                    "闇属性抵抗",
                    "闇属性貫通",
                    "光属性抵抗",
                    "光属性貫通",
                    "水属性抵抗",
                    "水属性貫通",
                    "木属性抵抗",
                    "木属性貫通",
                    "指定なし攻撃抵抗",
                    "指定なし攻撃貫通",
                    "斬攻撃抵抗",
                    "斬攻撃貫通",
                    "魔法攻撃抵抗",
                    "魔法攻撃貫通",
                    "打撃抵抗",
                    "打撃貫通",
                    "クリティカル率増加",
                    "被クリティカル率減少",
                    "クリティカルダメージ増加率",
                    "被クリティカルダメージ減少率",
                    "突攻撃抵抗",
                    "突攻撃貫通"};
// Positions are sent as ParamType here too: "毒" sends 1 and "AS ロック" sends 11. A label put in
// between would shift those after it.
const Labels badStatuses{"無し",       "毒",
                         "火傷",       "トゲトゲ",
                         "凍結",       "蜘蛛糸ねばねば",
                         "渦潮",       "水流",
                         "混乱",       "リフトロック",
                         "キャラ拘束", "AS ロック",
                         "PS ロック",  "即死(トラップの場合は破壊効果)",
                         "トラバサミ", "雪だるま"};
// Has no entry for "none" in front, so the first attribute is 0.
const Labels attributes{"火", "水", "木", "光", "闇", "無"};
const Labels traps{"無し", "トラバサミ", "ビリビリ床", "起爆床"};

// Each kind of state, and what it may be about.
struct Kind {
    const char* label;
    // When empty, the parameter dropdown is hidden.
    Labels about;
};
// The position is the StateType. The table copies the lists above when the program starts, and
// objects in one file are initialised in the order they are written, so it must stay below them.
const Kind kinds[] = {{"無し", {}},
                      {"バフ", params},
                      {"デバフ", params},
                      {"バッドステータス", badStatuses},
                      {"ダメージアップ", attributes},
                      {"ダメージカット", {}},
                      {"追加攻撃", {"追加攻撃付与"}},
                      {"シールド", {"シールド付与"}},
                      {"リフトアーマー", {"リフトアーマー付与"}},
                      {"アンチバッドステータス", badStatuses},
                      {"アンチノックバック", {"ノックバック無効"}},
                      {"落下ダメージカット", {"落下ダメージカット"}},
                      {"反射", {"反射"}},
                      {"アンチトラップ", traps},
                      {"シールドブレイク", {"シールドブレイク"}},
                      {"指定属性無効", {"指定属性無効"}},
                      {"ラッシュ中ダメージアップ", {"ラッシュ中ダメージアップ"}},
                      {"ダメージアップ（属性指定なし）", {"ダメージアップ"}},
                      {"必殺技バリア", {"必殺技バリア"}},
                      {"ラッシュ中バフ", {"ラッシュ中バフ"}}};

float NumberIn(const Ref<engine::InputField>& input)
{
    float number = 0;  // of what is none
    engine::TryParseNumber(input->Text(), number);
    return number;
}

}

void DebuggerState::OnStart()
{
    TargetTypeDropDown->SetOptions(targets);
    RangeTypeDropDown->SetOptions(ranges);
    Labels labels;
    // Taken from kinds, so that the number of an entry is also its index there.
    for (const auto& kind : kinds) labels.emplace_back(kind.label);
    StateTypeDropDown->SetOptions(labels);
    StateTypeDropDown->Values().Subscribe([this](int type) { SwitchStateType(type); }).AddTo(this);
    ApplyButton->OnClick().Subscribe([this](Unit) { Apply(); }).AddTo(this);
}

void DebuggerState::SwitchStateType(int type)
{
    // The type must be an index into kinds; there is no check here.
    const auto& about = kinds[type].about;
    ParamTypeDropDown->Self().SetActive(!about.empty());
    ParamTypeDropDown->SetOptions(about);
    // Back to the first entry, as the old position may lie beyond the end of the new, shorter
    // list.
    ParamTypeDropDown->SetValue(0);
}

void DebuggerState::Apply()
{
    StateSerializeObject state;
    const int kind = StateTypeDropDown->Value();
    // At least 0, so that a dropdown without a choice cannot make the ID or the parameter
    // negative.
    const int param = std::max(ParamTypeDropDown->Value(), 0);
    // The kind stays below the table's size, so no two pairs share a number. With 20 kinds, kind 3
    // and parameter 2 give 2 * 20 + 3 = 43. A longer table changes the numbers of pairs with a
    // parameter above 0.
    state.SkillID = param * static_cast<int>(std::size(kinds)) + kind;  // another choice is another skill
    state.Time = NumberIn(TimeInput);
    state.Interval = NumberIn(IntervalInput);
    state.Value = NumberIn(ValueInput);
    state.StateType = static_cast<StateType>(kind);
    state.ParamType = static_cast<std::int16_t>(param);
    state.RangeType = static_cast<RangeType>(RangeTypeDropDown->Value());
    state.SkillType = static_cast<SkillType>(1);
    state.ShowIconType = ShowIconType::Added;
    // In ten-thousandths: 0.25 becomes 2500. The field has 16 bits, so the slider must stay below
    // about 3.27.
    state.SuccessRate = static_cast<std::int16_t>(SuccessRateInput->Value() * 10000);
    state.LimitType = LimitType::Unlimited;
    state.InvokerPlayerNum = 0;
    state.InvokerCharacterIndex = 0;
    _stateEvent[TargetTypeDropDown->Value()].OnNext(state);
}

}
