#pragma once

#include "engine/core/log.h"
#include "framework/app/screen_settings.h"

namespace Brindle::Host {

// What the application does at its start, before its first scene, from "Configurations/ApplicationSettings".
struct ApplicationSettings {
    bool EnableLogging = true;
    engine::LogLevel LogLevel = engine::LogLevel::Information;
    bool Vsync = false;
    float TargetFrameRate = 30;
    int SleepTimeout = -1;  // seconds; -1: the screen never sleeps. A desktop keeps to its own number
    ScreenSettings::Orientation Orientation = ScreenSettings::Orientation::Portrait;
    ScreenSettings::Pixels ReferenceDevice = ScreenSettings::Pixels::iPhone_SE;
    bool UseUICamera = false;  // the main camera leaves the user interface to another

    static ApplicationSettings& Settings();

    Size Resolution() const { return ScreenSettings::GetSize(ReferenceDevice, Orientation); }
    Size SafeArea() const { return Resolution(); }
    float Aspect() const { return Resolution().Aspect(); }
    static float DeviceAspect();

    void SetEnableLog(bool enable);
    static bool GetEnableLog();
    void SetMinimunLevel(engine::LogLevel level);
    void Initialize();  // the console stays silent until the game switches it on
    std::string Summary() const;

    // Draws at that size; screens that are wider than it get less, not more.
    static void SetResolution(const Size& size, ScreenSettings::Orientation orientation);
};

}
