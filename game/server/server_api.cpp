/*
 * Defines one operation for each function in the two lists: the request is written as JSON, sent
 * through Exchange with the session's nonce, and the answer read into its reply record. A login
 * reply renews the nonce that later calls send. A game function refused because the app is too old
 * opens the update dialog and ends without a value.
 */
#include "game/server/server_api.h"

#include "engine/app/engine.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "framework/core/exceptions.h"
#include "game/server/exceptions.h"
#include "game/server/exchange.h"
#include "game/server/update_version_dialog.h"
#include "game/ui/navigation.h"

namespace Orvane::ServerAPI {

namespace {

struct Session {
    std::string Nonce;
    SerialSubscription UpdateDialog;  // one, however many calls are refused at once
};

constexpr const char* invitations = "/Invite";

// The news comes in two forms: as an exception of its own, or as a refusal code within another
// error.
bool IsTooOld(const std::exception_ptr& error)
{
    return As<BrindleNotSupportedVersionException>(error) || RefusalOf(error) == Server::Refusal::AppTooOld;
}

void OfferUpdate()
{
    auto& dialog = Own<Session>().UpdateDialog;
    // If three calls are refused together, the first opens the dialog and the other two return
    // here.
    if (dialog.IsRunning()) return;
    dialog = UpdateVersionDialog::Open([] { EtcHelper::TransitionToStore().Detach(); }).Subscribe();
}

Stream<std::string> CallGame(const char* function, const std::string& request)
{
    // Deferred so that the nonce is read on subscription: a stream made before a login but
    // subscribed after it sends the new one.
    return Defer([function, request] { return Exchange("", function, Nonce(), request); })
        .CatchAll([](const std::exception_ptr& error) -> std::optional<Stream<std::string>> {
            if (!IsTooOld(error)) return std::nullopt;
            OfferUpdate();
            return Empty<std::string>();
        });
}

Stream<std::string> CallInvite(const char* function, const std::string& request)
{
    return Exchange(invitations, function, Nonce(), request);
}

// All that JSON needs to know of a record. What else a type can tell of itself, how it is copied say, would cost the
// compiler seconds for the ninety records of this file.
template<class Record>
constexpr Type recordType{.fields = []() -> const FieldTable& { return FieldsOf(Tag<Record>{}); }};

template<class Request> std::string Write(const Request& request)
{
    std::string json;
    WriteJson(json, recordType<Request>, &request);
    return json;
}

template<class Reply> void TakeNote(const Reply&) {}
// Overload resolution prefers this to the template above, so a login reply comes here and the
// others do nothing.
void TakeNote(const Server::LoginResponse& reply)
{
    // Without this check the missing data would be dereferenced in the next line.
    if (!reply.Data) throw FormatException("a login without a player");
    SetNonce(reply.Data->MetaData.Nonce);
}

template<class Reply> Stream<Reply> Read(const Stream<std::string>& text)
{
    return text.Lift<Reply>([](auto& self, const std::string& json) {
        Reply reply;
        ReadJson(json, "reply", recordType<Reply>, &reply);
        // Comes before Emit, so that a subscriber who makes his next call from within the reply
        // already sends the new nonce.
        TakeNote(reply);
        self.Emit(reply);
    });
}

}

const std::string& Nonce() { return Own<Session>().Nonce; }
void SetNonce(std::string nonce) { Own<Session>().Nonce = std::move(nonce); }
bool IsUpdateOffered() { return Own<Session>().UpdateDialog.IsRunning(); }

// DEFINE_GAME(Run) yields RunAsObservable, which takes a Server::RunRequest and calls the function
// "Run". The name in the list is thus what goes to the server, and renaming an entry changes the
// call.
#define DEFINE(Name, Call)                                                           \
    Stream<Server::Name##Response> Name##AsObservable(Server::Name##Request request) \
    {                                                                                \
        return Read<Server::Name##Response>(Call(#Name, Write(request)));            \
    }
#define DEFINE_GAME(Name) DEFINE(Name, CallGame)
#define DEFINE_INVITE(Name) DEFINE(Name, CallInvite)
GAME_FUNCTIONS(DEFINE_GAME)
INVITE_FUNCTIONS(DEFINE_INVITE)

}
