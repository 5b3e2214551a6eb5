#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"

namespace engine {
class Camera;
class UICanvas;
}

namespace Brindle::Host::UI {

// Reaches the widget of the kind T on its own object.
template<class T> class UIComponent : public BrindleUIBehaviour {
public:
    Ref<T> Component() const
    {
        if (!component) component = Self().template Get<T>();
        return component;
    }

private:
    mutable Ref<T> component;
};

class UIText : public UIComponent<Label> {
public:
    const std::string& Text() const { return Component()->Text(); }
    void SetText(const std::string& text) { Component()->SetText(text); }
};

// A button that can't be pressed again before what it started has ended.
class UIButton : public UIComponent<Button> {
public:
    virtual Stream<Unit> OnClick() = 0;

protected:
    void OnCreate() override;
};

// Draws the canvas on its object by the scene's main camera, which it makes if there is none, and follows a change.
class UINeedsMainCamera : public BrindleUIBehaviour {
protected:
    void OnCreate() override;
    void OnStart() override;

private:
    int distance = 100;
};

// Draws it by the camera tagged "UICamera", which sees the user interface alone.
class UINeedsUICamera : public BrindleUIBehaviour {
protected:
    void OnCreate() final;
    virtual bool IsNeeded() const { return true; }

private:
    int distance = 100;
    float depth = -1;
};

// Fits its rectangle into what notches and gesture bars leave free, again after each turn of the device.
class SafeArea : public BrindleUIBehaviour {
protected:
    void OnCreate() override;

private:
    void Adjustment();
};

// Scales its canvas so that all of the reference resolution shows.
class ScalableCanvas : public BrindleUIBehaviour {
protected:
    void OnStart() override;
};

}

namespace Brindle::Host {

// Turns to its target, else to the main camera, and stays upright unless told otherwise.
class Billboard : public BrindleBehaviour {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<Entity> target;
    bool enableVerticalRoration = false;
};

ENUM(CameraOriginType, Both = 0, Width = 1, Height = 2)

// Keeps an orthographic camera at the size of the reference resolution.
class CameraOrthographicSize : public BrindleBehaviour {
public:
    using OriginType = CameraOriginType;

protected:
    void OnUpdate() override;

private:
    OriginType origin = OriginType::Both;
    float pixelPerUnit = 0;
    Ref<Camera> target;
};

}
