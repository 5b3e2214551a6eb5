#pragma once

#include <chrono>

#include "engine/app/engine.h"
#include "engine/object/template.h"
#include "tools/journey/hand.h"

using namespace std::chrono_literals;

// An engine whose clock the test moves: 60 frames a second, a fixed seed, preferences in memory, the project's content.
class TestStage {
public:
    TestStage() : TestStage(engine::EngineSettings{}) {}
    explicit TestStage(engine::EngineSettings settings) : _engine(std::move(settings)) {}
    ~TestStage() { life.Dispose(); }  // before the engine tells everybody of its end

    engine::Life life;  // for what the test subscribes: AddTo(stage)

    engine::Engine& Engine() { return _engine; }
    engine::World& World() { return engine::World::Current(); }

    void Frame(double seconds = 1.0 / 60) { _engine.Tick(seconds); }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i) Frame();
    }
    void Pass(std::chrono::duration<double> time)
    {
        for (double left = time.count(); left > 1e-6; left -= 1.0 / 60) Frame();
    }

    // Subscribes and goes on until the stream has ended. An error is thrown; one that takes longer fails the test.
    template<class S> void Run(const S& stream, std::chrono::duration<double> limit = 60s)
    {
        std::exception_ptr error;
        bool ended = false;
        engine::Stream<typename engine::rx::Element<S>>(stream)
            .Subscribe(
                {}, [&](const std::exception_ptr& e) { error = e, ended = true; }, [&] { ended = true; })
            .AddTo(_running);
        for (double left = limit.count(); !ended && left > 0; left -= 1.0 / 60) Frame();
        _running.Clear();
        if (error) std::rethrow_exception(error);
        if (!ended) throw engine::TimeoutException("the stream didn't end in time");
    }

    // A copy of a template; the component is found anywhere in it.
    template<class T> engine::Ref<T> Clone(const std::string& address)
    {
        const auto found = engine::Instantiate(address).GetInChildren<T>();
        if (!found) throw engine::NullReferenceException(address + " has no " + engine::TypeName(typeid(T)));
        return found;
    }

    // A player's finger: Tap("OKButton"), Type("ソラ", "NameField"), Expect("完了", "Message"), Shoot("build/a.png").
    tools::Hand hand{[this] { Frame(); }};

private:
    engine::Engine _engine;
    engine::Life _running;
};
