#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/rx/flow.h"
#include "framework/names.h"

namespace Orvane {

// An outside service that is told of a few moments in a player's life. This one stands for none and forgets them.
class TrackingService {
public:
    using Values = std::map<std::string, std::string>;

    virtual ~TrackingService() = default;
    virtual Stream<bool> Start() { return Return(true); }  // whether it can be used
    virtual void SetCollecting(bool /*isAllowed*/) {}      // and whether advertising may be tailored to the player
    virtual void SetUserID(const std::string& /*userID*/) {}
    virtual void Send(const std::string& /*event*/, const Values& /*values*/) {}
};

// Reports what it takes to know how players fare, and which advertisement brought them.
class TrackingManager {
public:
    static TrackingManager& Instance();

    Stream<Unit> InitializeAsync() { return InitializeAnalytics(true); }
    Flow<Unit> InitializeAnalytics(bool isEnableTracking);

    void Login(const std::string& userID);
    void TutorialComplete();
    void Purchase(const std::string& productID, const std::string& productType, const std::string& price);

    std::unique_ptr<TrackingService> Analytics = std::make_unique<TrackingService>();
    std::unique_ptr<TrackingService> Attribution = std::make_unique<TrackingService>();

    Life life;
};

}
