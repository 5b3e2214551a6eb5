/*
 * Shows named log lines that are overwritten by newer ones of the same name and vanish when their
 * time is up. AddLog stores a line, sorts by order and hands the label at each place to the line
 * that now stands there. What the host logs is gathered by the listener under a lock, and OnUpdate
 * takes it from there into AddLog before it lets the lines age. Two counts, SaveLogCount and
 * DisplayCount, set how many lines and labels there are.
 */
#include "tools/debugger/debugger_log.h"

#include <algorithm>

#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "game/data/developer_switches.h"

namespace Orvane {

FIELDS(DebuggerLog, BASE(DebuggerPanel), TextParent, LogTextTemplate, LogButton, LogHeightSlider, LogParent,
       HostLogLifeTiem, IgnoreAPIButton, IgnoreAPIText)

void DebuggerLog::OnStart()
{
    Show({LogButton});
    LogButton->Values().Subscribe([this](bool isOn) { LogParent->SetActive(isOn); }).AddTo(this);
    LogHeightSlider->OnValueSelectAsObservable()
        .Subscribe([this](float height) {
            for (const auto& text : _nowTexts) text->Get<engine::Rectangle>()->SetHeight(height);
        })
        .AddTo(this);
    IgnoreAPIButton->OnClick()
        .Subscribe([this](Unit) {
            _isIgnoreAPI = !_isIgnoreAPI;
            IgnoreAPIText->SetText(_isIgnoreAPI ? "ON" : "OFF");
            // The flag lives twice, here and in the switches, so both must change together.
            Own<DeveloperSwitches>().IsIgnoreAPI = _isIgnoreAPI;
        })
        .AddTo(this);
    SaveLogCount.Subscribe([this](int count) { _nowLogs.resize(static_cast<std::size_t>(std::max(count, 0))); })
        .AddTo(this);
    DisplayCount.Subscribe([this](int count) { Resize(std::max(count, 0)); }).AddTo(this);
}

void DebuggerLog::Resize(int texts)
{
    const auto wanted = static_cast<std::size_t>(texts);
    while (_nowTexts.size() < wanted) {
        _nowTexts.push_back(TemplateFactory::Clone<engine::Label>(LogTextTemplate->Self(),
                                                                  {.parent = TextParent.Get(), .active = false}));
    }
    while (_nowTexts.size() > wanted) {
        _nowTexts.back()->Self().Destroy();
        _nowTexts.pop_back();
    }
}

void DebuggerLog::ShowLine(const LogSet& line)
{
    if (!line.TargetText) return;
    line.TargetText->Self().SetActive(!line.LogMessage.empty());
    line.TargetText->SetText(line.LogName + " : " + line.LogMessage);
    line.TargetText->SetColor(line.Color);
}

void DebuggerLog::AddLog(const std::string& messageName, const std::string& message, const Color& color, int order,
                         float lifeTime)
{
    // With no lines kept, back() below would have nothing to refer to.
    if (_nowLogs.empty()) return;
    const auto known = std::ranges::find(_nowLogs, messageName, &LogSet::LogName);
    // Unused lines have an empty name, so a search for an empty one could find them. Such a
    // message always takes a line of its own. A known line keeps its place; the order passed in
    // isn't read.
    if (known != _nowLogs.end() && !messageName.empty()) {
        known->LogMessage = message, known->Color = color, known->NowLifeTime = lifeTime;
        return ShowLine(*known);
    }
    _nowLogs.back() = {messageName, message, color, lifeTime, order, {}};  // a free one, or the least important
    // Free is the highest int, so unused lines sink to the end. Lines of equal order stay as they
    // were, the new one last.
    std::ranges::stable_sort(_nowLogs, {}, &LogSet::Order);
    for (std::size_t i = 0; i < _nowLogs.size(); ++i) {
        // Any line may have moved, so all labels are handed out anew. Lines beyond the last label
        // are kept but not seen.
        _nowLogs[i].TargetText = i < _nowTexts.size() ? _nowTexts[i] : Ref<engine::Label>();
        ShowLine(_nowLogs[i]);
    }
}

void DebuggerLog::OnUpdate()
{
    std::vector<Heard> heard;
    {
        // Held for the swap alone: other threads hardly wait, and something logged while lines are
        // being shown doesn't meet a mutex this thread already holds.
        const std::lock_guard lock(_ear->mutex);
        heard.swap(_ear->heard);
    }
    for (const auto& message : heard) DisplayHostMessage(message);

    for (auto& line : _nowLogs) {
        line.NowLifeTime = std::max(0.0f, line.NowLifeTime - Time().delta);
        if (line.NowLifeTime > 0 || line.Order == LogSet::Free) continue;
        if (line.TargetText) line.TargetText->Self().SetActive(false);
        // Gives up name and order as well, so the next message of that name starts afresh.
        line = {};
    }
}

void DebuggerLog::DisplayHostMessage(const Heard& message)
{
    if (message.text.empty() || message.text.starts_with("[")) return;
    struct Look {
        engine::LogLevel from;
        const char* name;
        engine::Color color;
        int order;
    };
    static constexpr Look looks[] = {{engine::LogLevel::Critical, "HostException", {0, 1, 0, 1}, 14},
                                     {engine::LogLevel::Error, "HostError", {1, 0, 0, 1}, 10},
                                     {engine::LogLevel::Warning, "HostWarning", {1, 0.92156863f, 0.015686275f, 1}, 12},
                                     {engine::LogLevel::Trace, "HostLog", {1, 1, 1, 1}, 13}};
    // Rows go from the gravest level down and the first that fits wins, so their order matters.
    // The last row has to fit whatever is left, since the result is used without a check.
    const auto& look = *std::ranges::find_if(looks, [&](const Look& one) { return message.level >= one.from; });
    // There is one name for each row, so of several warnings in a frame only the last remains.
    AddLog(look.name, message.text, look.color, look.order, HostLogLifeTiem);
}

}
