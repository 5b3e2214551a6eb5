#pragma once

#include "framework/app/behaviour.h"

// Components without behaviour of their own, which say how long their object lives or what lives with it.
namespace Brindle::Host {

class DestroyOnStart : public BrindleBehaviour {
protected:
    void OnStart() override { Destroy(); }
};

class DontDestroyOnLoad : public BrindleBehaviour {
protected:
    void OnCreate() override { DontDestroy(); }
};

// Makes each of its templates once: an active object of the same name counts as made.
class UniqueObjectLoader : public BrindleBehaviour {
protected:
    void OnCreate() override;

private:
    std::vector<Ref<Entity>> Objects;
};

// The same, and what it stands for goes with it.
class UniqueRelationObjectLoader : public BrindleBehaviour {
public:
    std::vector<Ref<Entity>> Objects;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    std::vector<Ref<Entity>> Templates;
};

}
