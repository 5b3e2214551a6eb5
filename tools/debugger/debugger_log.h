#pragma once

#include <mutex>

#include "engine/core/log_listener.h"
#include "engine/ui/button.h"
#include "tools/debugger/debug_select_slider.h"
#include "tools/debugger/debugger_panel.h"

namespace Orvane {

// Short lines that say the latest of each name, and fade by themselves. What is logged comes in, too.
class DebuggerLog : public DebuggerPanel {
public:
    void AddLog(const std::string& messageName, const std::string& message, const Color& color, int order,
                float lifeTime);
    bool IsIgnoreAPI() const { return _isIgnoreAPI; }  // a team's quest starts without asking the server

    Property<int> DisplayCount{100};  // texts on the screen,
    Property<int> SaveLogCount{100};  // and lines that are kept: at least as many

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    struct LogSet {
        static constexpr int Free = 2147483647;  // its order
        std::string LogName;
        std::string LogMessage;
        engine::Color Color;
        float NowLifeTime = 0;
        int Order = Free;
        Ref<engine::Label> TargetText;
    };
    struct Heard {
        engine::LogLevel level;
        std::string text;
    };
    struct Ear {  // whatever thread speaks
        std::mutex mutex;
        std::vector<Heard> heard;
    };

    static void ShowLine(const LogSet& line);
    void DisplayHostMessage(const Heard& message);
    void Resize(int texts);

    Ref<Entity> TextParent;
    Ref<engine::Label> LogTextTemplate;
    Ref<OnOffButton> LogButton;
    Ref<DebugSelectSlider> LogHeightSlider;
    Ref<Entity> LogParent;
    float HostLogLifeTiem = 10;
    Ref<engine::Button> IgnoreAPIButton;
    Ref<engine::Label> IgnoreAPIText;
    bool _isIgnoreAPI = false;

    std::vector<Ref<engine::Label>> _nowTexts;
    std::vector<LogSet> _nowLogs;  // by rising order
    std::shared_ptr<Ear> _ear = std::make_shared<Ear>();
    engine::LogListener _listener{[ear = _ear](engine::LogLevel level, std::string_view text) {
        const std::lock_guard lock(ear->mutex);
        ear->heard.push_back({level, std::string(text)});
    }};
};

}
