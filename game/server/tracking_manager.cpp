/*
 * Passes the same moments on to two services, one for analytics and one for attribution, each with
 * its own event names and values.
 */
#include "game/server/tracking_manager.h"

#include "engine/app/engine.h"

namespace Orvane {

TrackingManager& TrackingManager::Instance() { return Own<TrackingManager>(); }

Flow<Unit> TrackingManager::InitializeAnalytics(bool isEnableTracking)
{
    // Collecting is set just when analytics can be used. Attribution starts afterwards even if it
    // can't, and its own answer isn't looked at.
    if (co_await Analytics->Start()) Analytics->SetCollecting(isEnableTracking);
    co_await Attribution->Start();
}

void TrackingManager::Login(const std::string& userID)
{
    // Both ids are set before the event is sent, so that the login counts for this user.
    Attribution->SetUserID(userID);
    Analytics->SetUserID(userID);
    Analytics->Send("login", {});
}

void TrackingManager::TutorialComplete()
{
    Attribution->Send("af_tutorial_completion", {{"af_success", "true"}, {"af_content_id", "Finish"}});
    Analytics->Send("tutorial_complete", {});
}

void TrackingManager::Purchase(const std::string& productID, const std::string& productType, const std::string& price)
{
    // Currency and quantity are fixed, so the price must be that of a single item in yen; it is
    // passed on as text, unchanged.
    Attribution->Send("af_purchase", {{"af_currency", "JPY"},
                                      {"af_revenue", price},
                                      {"af_quantity", "1"},
                                      {"af_content_type", productType},
                                      {"af_content_id", productID}});
    Analytics->Send("purchase", {{"product_id", productID}, {"product_type", productType}, {"price", price}});
}

}
