/*
 * Writes two records of what the client says: one of the texts for ranges of error numbers, and
 * one of the logins of two devices with their requests and stored keys. Texts folds numbers that
 * share a text, and ToldLogins replaces random keys by numbered names, so that the records stay
 * short and the same from run to run. In ToldLogins, Start must come first, as Do works on the
 * stage and the boxes that it makes.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <vector>

#include "engine/core/text.h"
#include "engine/web/http.h"
#include "framework/core/exceptions.h"
#include "framework/prefs/player_prefs.h"
#include "game/server/backend_api.h"
#include "game/server/backend_exceptions.h"
#include "game/server/cloud_functions.h"
#include "game/server/error_handler.h"
#include "game/server/exceptions.h"
#include "game/server/orvane_authenticator.h"
#include "game/server/purchase_failure.h"
#include "game/server/server_settings.h"
#include "tests/server/error_boxes.h"
#include "tests/service/device.h"
#include "tests/support/changed_content.h"
#include "tests/support/record.h"
#include "tests/support/shown.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

namespace {

std::string OnOneLine(const std::string& text) { return Replace(text, "\n", " / "); }

// The pointer holds a copy of exactly the type E, so an error must be passed as its own type and
// not through a reference to its base.
template<class E> std::exception_ptr Made(E error) { return std::make_exception_ptr(std::move(error)); }

// Texts, each with all the numbers that it is said for.
class Texts {
public:
    // Numbers must come in rising order, because only the last range can grow. 3, 4, 5 and 9 with
    // one text become 3-5 and 9.
    void Add(int number, const std::string& text)
    {
        // Leaves the ranges of a text that is already there untouched and yields them.
        auto& numbers = _numbers.emplace(text, std::vector<Range>()).first->second;
        if (!numbers.empty() && numbers.back().Last == number - 1) {
            numbers.back().Last = number;
        } else {
            numbers.push_back({number, number});
        }
    }
    void Tell(Record& record, const std::string& what) const
    {
        // Goes by the order of the texts, not of the numbers. Each range brings its own leading
        // blank, as in "code 3-5 9: ...".
        for (const auto& [text, numbers] : _numbers) {
            std::string all;
            for (const auto& [first, last] : numbers) {
                all += " " + std::to_string(first) + (last > first ? "-" + std::to_string(last) : "");
            }
            record.Says(what + all + ": " + text);
        }
    }

private:
    struct Range {
        int First, Last;
    };
    std::map<std::string, std::vector<Range>> _numbers;
};

// Title, message and severity together, so numbers share an entry only if all three agree.
std::string TextOf(const ErrorMessages::ErrorInfomation& found)
{
    return found.Title + ": " + OnOneLine(found.Message) + " | " + Name(found.Serverity);
}

}

TEST(ToldErrors, OfEachKind)
{
    const TemporaryFolder disk;
    TestStage stage{EngineSettings{.content = "tests/server/content", .data = disk.path}};
    Record record("errors");
    Texts codes, accounts, faults, purchases;
    const auto add = [](Texts& texts, int number, const std::exception_ptr& error) {
        texts.Add(number, TextOf(GetErrorMessage(error)));
    };
    const auto addCode = [&](int code) {  // which stands in the text
        // Without this, each text that prints its own code would be an entry by itself. With it,
        // 14022 and others of the same wording fall together. 12345 prints 90000 instead of
        // itself, so its text stays as it is.
        codes.Add(code, Replace(TextOf(ErrorMessages::Get(code)), "コード" + std::to_string(code), "コード..."));
    };
    // In rising order and below -1, where the next loop goes on, as Texts needs it.
    for (const int code : {-2112618490, -2112618486, -2112618485, -999997, -999993}) addCode(code);
    for (int code = -1; code < 100'000; ++code) addCode(code);
    for (int number = 0; number < 1400; ++number) {
        // The cast also lets through numbers that may have no name in the enum, so the record
        // shows what is said for those too.
        const Accounts::Error error{static_cast<Accounts::ErrorNumber>(number), "", ""};
        add(accounts, number, Made(BrindleBackendErrorException(error)));
    }
    for (int code = -1; code < 8; ++code) {
        const auto error = Made(BrindleBackendExceptionException(static_cast<BackendExceptionCode>(code), ""));
        // Keeps two things side by side: what the player reads, and the message of the error that
        // ToClientError makes of it.
        faults.Add(code, TextOf(GetErrorMessage(error)) + " " + MessageOf(errors::ToClientError(error)));
    }
    for (int reason = -1; reason < 9; ++reason) {
        add(purchases, reason, Made(HostIAPPurchaseFailureException(static_cast<PurchaseFailureReason>(reason))));
    }
    codes.Tell(record, "code");
    accounts.Tell(record, "account service");
    faults.Tell(record, "fault in asking it");
    purchases.Tell(record, "purchase");
}

namespace {

// The login of one device after the other. The record tells what each asks the services, and what it then keeps.
class ToldLogins {
public:
    explicit ToldLogins(const std::string& name) : _record(name) {}

    // A new process on that device. The one before had no time to say goodbye: what wasn't on the disk is lost.
    void Start(const std::string& device)
    {
        namespace fs = std::filesystem;
        _record.Says("# " + device + " starts");
        // Until it is set anew further down, _disk names the device that ran last. Starting the
        // tablet after the phone thus saves and restores the phone's folder.
        const auto asItWas = _disk + " as it was";
        // Copied while the old stage still stands, because taking it down may write to the disk.
        if (_stage && fs::exists(_disk)) fs::copy(_disk, asItWas, fs::copy_options::recursive);
        _boxes.reset();
        _stage.reset();
        if (fs::exists(asItWas)) {
            // The folder must make way before the copy can take its name. Whatever was written
            // during the teardown goes with it.
            fs::remove_all(_disk);
            fs::rename(asItWas, _disk);
        }
        // The same name leads to the same folder, so a device that starts again finds its keys.
        _disk = _folder.path + "/" + device;
        _stage = std::make_unique<TestStage>(EngineSettings{.content = "tests/server/content", .data = _disk});
        _boxes = std::make_unique<ErrorBoxes>();
        BackendAPI::Current().TitleID = Accounts::TitleID;
        net::Serve(Own<ServerSettings>().Address,
                   [this](const net::HttpRequest& request, const std::string& path) { return Carry(request, path); });
    }
    template<class F> void Do(const std::string& what, F act)
    {
        _record.Says(what);
        bool hasEnded = false;
        // Declared after the flag, so the subscription ends before the flag that its callbacks
        // write to.
        Life running;
        AsStream(act(Own<OrvaneAuthenticator>()))
            .Subscribe([this](const auto& result) { this->TellResult(result); },
                       [&](const std::exception_ptr& error) {
                           _record.Says("  fails: " + OnOneLine(MessageOf(error)));
                           hasEnded = true;
                       },
                       [&] { hasEnded = true; })
            .AddTo(running);
        // A stream that never ends costs 3000 frames, not the whole test run.
        for (int i = 0; i < 3000 && !hasEnded; ++i) {
            if (const auto text = _boxes->Read(); !text.empty()) _record.Says("  reads " + OnOneLine(text));
            _stage->Frame();
        }
        // Requests and writes that come late still get into the record before Look compares.
        _stage->Frames(10);
        Look();
    }
    void LogIn()
    {
        Do("logs in", [](auto& one) { return one.Authenticate(BackendAuthService::DefaultInfoRequestParams); });
    }
    // Copies, so they remain good after the Start of another device has replaced the
    // authenticator.
    std::pair<std::string, std::string> Keys() const
    {
        const auto& one = Own<OrvaneAuthenticator>();
        return {one.AccountID(), one.AccountPassword()};
    }
    service::Services& Services() { return *_services; }

private:
    // Static, since it runs while the members are still being built. It adds a list of two rooms
    // to the usual content, which Look later reports as a number.
    static service::Settings Settings(const std::string& folder)
    {
        auto settings = TestSettings();
        settings.Content = ContentWith(folder, "settings/TitleData/ROOMS.txt", "one.example:1\ntwo.example:2");
        return settings;
    }

    net::LocalReply Carry(const net::HttpRequest& request, const std::string& path)
    {
        const auto reply = _services->Answer({"POST", path, request.Headers, request.Body, ""});
        // A second reading of the body, for the record alone. The services have already had the
        // original with its real keys.
        auto asked = Json::Parse(request.Body);
        for (auto& [field, value] : std::get<Json::Object>(asked.Raw())) {
            // Only fields at the top level are renamed, and those ending in ID must hold text.
            if (field.ends_with("ID")) value = Json(NameOf(value.AsString()));
        }
        _record.Says(
            engine::Format("  asks {0} {1}: {2}", path.substr(path.rfind('/') + 1), Brief(asked), reply.Status));
        return {reply.Status, reply.Body, 0};
    }

    // The overloads choose the line by what the stream yields; a Unit has nothing to tell.
    void TellResult(const LoginResult& login)
    {
        _record.Says("  is " + NameOf(login.PlayerID) + " " +
                     (login.PlayerProfile ? login.PlayerProfile->DisplayName : ""));
    }
    void TellResult(const std::string& text) { _record.Says("  has " + text); }
    void TellResult(const Unit&) {}

    void Look()
    {
        Json now;
        for (const char* key : {"AnonymousID", "AccountID", "AccountPassword", "FormerAccountKeys", "BackendIDPassGuid",
                                "BackendAuthService.AuthName"}) {
            std::string names;
            // A preference may hold several keys, one to a line. Each gets its own name, so the
            // record shows which of them stayed.
            for (const auto& one : Split(PlayerPrefsStaticInstance::GetString(key), "\n", true)) {
                names += (names.empty() ? "" : " ") + NameOf(one);
            }
            now.Set(key, Json(names));
        }
        now.Set("player", Json(NameOf(BackendAPI::Current().PlayerID)));
        now.Set("name", Json(BackendAuthService::Instance().DisplayName));
        now.Set("rooms", Json(static_cast<int>(BackendAPI::Current().Rooms.size())));
        // The exchange stores the new state and hands over the one from the last look at this
        // device, so each device is compared with itself.
        Compare("  " + _disk.substr(_disk.rfind('/') + 1), std::exchange(_seen[_disk], now), now,
                [this](const auto& line) { _record.Says(line); });
    }

    // Keys and ids are random; the same one has the same name.
    std::string NameOf(const std::string& text)
    {
        // Short texts stay readable, such as the wrong password "0". A real password has ten
        // characters and is therefore just long enough to get a name.
        const bool isWord = text.size() < 10 || text == Accounts::TitleID;
        if (isWord) return text;
        // The size is taken before the insertion, so the first text is #1 and the next new one #2.
        // A text seen before keeps its number, also across devices.
        return "#" + std::to_string(_names.try_emplace(text, _names.size() + 1).first->second);
    }

    Record _record;
    TemporaryFolder _folder;
    // Needs the path of _folder, which must therefore be declared before it. In the other
    // direction, the boxes and the stage go before the services they ask.
    std::shared_ptr<service::Services> _services = std::make_shared<service::Services>(Settings(_folder.path));
    std::string _disk;
    std::unique_ptr<TestStage> _stage;
    std::unique_ptr<ErrorBoxes> _boxes;
    std::map<std::string, Json> _seen;
    std::map<std::string, std::size_t> _names;
};

}

TEST(ToldLogins, OfTwoDevices)
{
    ToldLogins device("logins");
    device.Start("phone");
    device.LogIn();
    // Again in the same process, to show what a login asks when one has just succeeded.
    device.LogIn();
    device.Do("calls herself", [](auto& one) { return one.UpdateUserTitleDisplayName("アンナ"); });
    // Two characters here and 26 in the next name, to record how the ends of the permitted length
    // are met.
    device.Do("calls herself too briefly", [](auto& one) { return one.UpdateUserTitleDisplayName("二人"); });
    device.Do("calls herself at length",
              [](auto& one) { return one.UpdateUserTitleDisplayName("12345678901234567890123456"); });
    device.Start("phone");
    device.LogIn();
    device.Do("wants another password", [](auto& one) { return one.ResetPassword(); });
    // Taken after the new password was set, so the tablet is later given the one that is valid.
    const auto keys = device.Keys();

    device.Start("tablet");
    // The tablet knows no account yet. The login after this attempt shows what it becomes when the
    // transfer doesn't succeed.
    device.Do("takes the account over with a wrong password", [&](auto& one) { return one.Transfer(keys.first, "0"); });
    device.LogIn();
    device.Do("takes the account over", [&](auto& one) { return one.Transfer(keys.first, keys.second); });
    device.Start("tablet");
    device.LogIn();

    // The phone still has the keys from before the tablet took the account, so this login shows
    // how it learns of that.
    device.Start("phone");
    device.LogIn();
    // Set before the start and never taken back, so the last process meets the trouble from its
    // first request.
    device.Services().Trouble.IsAbsent = true;
    device.Start("phone");
    device.LogIn();
}
