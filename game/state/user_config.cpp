/*
 * Keeps small choices of the player in the device's preferences and changes the display name
 * online. Most functions read or write a single key. UpdateDisplayName is the exception: it has
 * the name checked, sends the approved text to the account service, and then passes it to a
 * connected session.
 */
#include "game/state/user_config.h"

#include "engine/app/content.h"
#include "framework/prefs/player_prefs.h"
#include "game/server/ng_word.h"
#include "game/server/orvane_authenticator.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

namespace Prefs = PlayerPrefsStaticInstance;

namespace {

// These names are the keys of values already stored on devices; changing one makes the old value
// unreachable, and the player counts as never having agreed or seen it.
constexpr const char* TermsOfService = "TermsOfService";
constexpr const char* TermsOfServiceVersion = "TermsOfServiceVersion";
constexpr const char* ReviewPopup = "ReviewPopup";
constexpr const char* ClearedMissionCount = "ClearedMissionCountKey";

// Each announcement gets its own key: the ID "12" becomes "NonShowAnnounceKey_12".
std::string NonShowAnnounce(const std::string& announceId) { return "NonShowAnnounceKey_" + announceId; }

struct ReviewSettings {
    int ClearNum = 0;
};
FIELDS(ReviewSettings, ClearNum)

}

bool UserConfig::IsTermOfServiceAgreed() { return Prefs::GetBool(TermsOfService); }

void UserConfig::AgreeTermsOfService() { Prefs::SetBool(TermsOfService, true); }

void UserConfig::ResetTermOfServiceAgreed() { Prefs::DeleteKey(TermsOfService); }

bool UserConfig::IsReviewPopupViewed() { return Prefs::GetBool(ReviewPopup); }

void UserConfig::ReviewPopupViewed() { Prefs::SetBool(ReviewPopup, true); }

int UserConfig::GetClearedMissionCount() { return Prefs::GetInt(ClearedMissionCount); }

void UserConfig::SetClearedMissionCount(int count)
{
    Prefs::SetInt(ClearedMissionCount, count);
    Prefs::Save();
}

Stream<Unit> UserConfig::UpdateDisplayName(const std::string& userID, const std::string& displayName)
{
    return OrvaneLoading::OrvaneWaitForCompleted([userID, displayName] {
        return NGWord::Validate(userID, displayName)
            .FlatMap([](const NGWord::Response& answer) {
                // Throwing here ends the stream with an error, so neither the account nor the
                // session gets the refused name.
                if (!answer.Approval) throw InvalidNameException("使用できない名前です。");
                // The text of the answer is used from here on, not the one typed in, so account
                // and session get the same name.
                return gv::Instance().Authenticator().UpdateUserTitleDisplayName(answer.Text).To(answer.Text);
            })
            .Map([](const std::string& name) {
                // A session is optional: without one, or while it is not connected, the change
                // still completes.
                const auto together = SessionManager::TryInstance();
                if (together && together->IsConnected().Value()) together->Client().SetNickname(name);
                return Unit{};
            });
    });
}

bool UserConfig::HasNonShowAnnounce(const std::string& announceId)
{
    return Prefs::HasKey(NonShowAnnounce(announceId));
}

void UserConfig::SetNonShowAnnounce(const std::string& announceId)
{
    // The value is not read by HasNonShowAnnounce, for which the key's presence is enough.
    Prefs::SetString(NonShowAnnounce(announceId), announceId);
    Prefs::Save();
}

void OthersDataVersions::UpdateTermOfService(DateTime date) { Prefs::SetValue(TermsOfServiceVersion, date.Ticks()); }

bool OthersDataVersions::IsUpdateTermOfService(DateTime date)
{
    // Without a stored edition this compares with 0, so any real date counts as newer. An equal
    // date does not. IsFirstTimeTermOfService tells the two situations apart.
    return Prefs::GetValue(TermsOfServiceVersion, 0) < date.Ticks();
}

bool OthersDataVersions::IsFirstTimeTermOfService() { return !Prefs::HasKey(TermsOfServiceVersion); }

int InAppReviewSettings::GetClearNum()
{
    return Settings<ReviewSettings>("Configurations/InAppReviewSettings").ClearNum;
}

}
