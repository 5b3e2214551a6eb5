/*
 * Turns a failure into what the player reads and what follows. GetErrorMessage lets Find choose a
 * code by the type of the root cause, and swaps the result for NoNetwork if the network is out of
 * reach and the failure may stem from that. Show hands the text to the ErrorDesk together with the
 * steps of LeaveFor. If the player stays, HandBack passes the error on to the caller; otherwise
 * the stream ends empty. Show and HandBack share JustRead, which keeps nested handlers from
 * showing one error twice.
 */
#include "game/server/error_handler.h"

#include "engine/app/content_store.h"
#include "engine/app/engine.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/web/http.h"
#include "game/data/helpers/texts.h"
#include "game/server/backend_exceptions.h"
#include "game/server/cloud_functions.h"
#include "game/server/error_desk.h"
#include "game/server/exceptions.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/server/purchase_failure.h"
#include "game/server/web_request.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

using ErrorMessages::AccountNotFound, ErrorMessages::DayChanged, ErrorMessages::DiskFull,
    ErrorMessages::ErrorInfomation, ErrorMessages::InvalidAccount, ErrorMessages::NoNetwork, ErrorMessages::TimedOut,
    ErrorMessages::Unexpected;
using errors::Overrider;

constexpr int unknownServerError = 10000;
constexpr int userNotFound = 11009;
constexpr int unknownBackendError = 60000;
constexpr std::int32_t serverDayChanged = -2112618485;
constexpr const char* serverUserNotFound = "ユーザーが見つかりませんでした";
constexpr const char* catalogCheckFailed = "CheckCatalogsOperation failed with the following errors";

// The game's own services keep their data on this device, and fail without a reason that the player could mend.
bool IsDiskFull()
{
    // Without a data folder there is nothing to measure, and the disk counts as not full.
    const auto& folder = Engine::Current().Settings().data;
    return !folder.empty() && FreeSpace(folder) < 64 * 1024;
}

int CodeOf(const Accounts::Error& error)
{
    // Comes before the table, which knows nothing of the disk and would give this number another
    // message.
    if (error.Number == Accounts::ErrorNumber::ServiceUnavailable && IsDiskFull()) return DiskFull;
    constexpr std::pair<int, int> codes[] = {
        {2, NoNetwork}, {1000, InvalidAccount}, {1001, AccountNotFound}, {1002, 63000}, {1004, 63007}, {1039, 63013},
        {1071, 63006},  {1074, 63008},          {1089, 63009},           {1123, 62007}, {1127, 62004}, {1131, 62005},
        {1133, 62002},  {1144, 63004},          {1191, 63010},           {1199, 62000}, {1214, 62006}, {1287, 62003},
        {1295, 63003},  {1298, 63011},          {1322, 63001},           {1342, 62001}, {1347, 63012}};
    for (const auto& [number, code] : codes) {
        if (number == static_cast<int>(error.Number)) return code;
    }
    // ToClientError takes this value to mean that the error has no code of its own, so no row
    // above may use 60000.
    return unknownBackendError;
}

int CodeOf(BackendExceptionCode code)
{
    // Values outside the known range must not be added to 64000, or they could land on the row of
    // an unrelated message.
    return code < BackendExceptionCode::AuthContextRequired || code > BackendExceptionCode::TitleNotSet
               ? unknownBackendError
               : 64000 + static_cast<int>(code);
}

int CodeOf(PurchaseFailureReason reason)
{
    // A reason of value 4 gives 55005, the message of a cancelled purchase, after which the player
    // stays. Values out of range give 50000, which is UnHandled and leads to the title.
    return reason < PurchaseFailureReason::PurchasingUnavailable || reason > PurchaseFailureReason::DuplicateTransaction
               ? 50000
               : 55001 + static_cast<int>(reason);
}

int CodeOf(const RemoteProviderException& failed)
{
    constexpr std::pair<std::string_view, int> codes[] = {{"Unable to write data", DiskFull},
                                                          {"Request timeout", 41001},
                                                          {"Failed to receive data", 41002},
                                                          {"Failed to transmit data", 41003},
                                                          {"No Internet Connection", 41004}};
    for (const auto& [text, code] : codes) {
        // The whole text has to match; a longer message that merely contains one of these falls
        // through to 40000.
        if (text == failed.Message()) return code;
    }
    // Not a harmless default: the row of 40000 is CashClearAndRebootRequired, so LeaveFor empties
    // the download cache.
    return 40000;
}

// What the server says of errors that only it knows by name.
int CodeOfText(const std::string& message)
{
    if (message == serverUserNotFound) return userNotFound;
    int code = unknownServerError;
    // Relies on code keeping its value if the message is no number. Numbers pass through as they
    // are: "-999993" finds the row of that code.
    TryParseNumber(message, code);
    return code == serverDayChanged ? DayChanged : code;
}

struct Finding {
    ErrorInfomation message;
    bool dependsOnNetwork = true;  // without one, that is what the player is told instead
};

// Tries the types from top to bottom and takes the first that fits. A new type belongs above the
// log line, with dependsOnNetwork false if being offline can't explain it.
Finding Find(const std::exception_ptr& error, const Overrider& overrider)
{
    const auto root = GetRootCauseException(error);
    const auto get = [&](const auto& code) { return ErrorMessages::Get(code, overrider); };

    if (const auto* e = As<OrvaneBaseException>(root)) {
        // Only NotPossible can stand for a full disk. Refusals such as 14005 keep their own
        // message even when no space is left.
        const bool isFault = RefusalOf(root) == Server::Refusal::NotPossible;
        return {isFault && IsDiskFull() ? get(DiskFull) : get(e->Message())};
    }
    if (const auto* e = As<OrvaneNetplayBaseException>(root)) return {get(e->Message()), false};
    if (const auto* e = As<OrvaneClientBaseException>(root)) return {get(e->Message()), false};
    if (As<TimeoutException>(root)) return {get(TimedOut), false};
    if (As<BrindleSessionTimeoutException>(root)) return {get(DayChanged)};
    if (const auto* e = As<BrindleBackendErrorException>(root)) return {get(CodeOf(e->BackendError))};
    if (const auto* e = As<BrindleBackendExceptionException>(root)) return {get(CodeOf(e->ExceptionCode))};
    if (const auto* e = As<HostIAPPurchaseFailureException>(root)) return {get(CodeOf(e->FailureReason)), false};
    if (const auto* e = As<RemoteProviderException>(root)) return {get(CodeOf(*e))};
    if (const auto* e = As<BrindleCloudFunctionsErrorException::UnknownException>(root)) {
        return {get(CodeOfText(e->Message()))};
    }
    if (As<BrindleHostWebRequestException>(root)) return {get(NoNetwork)};
    // Both codes share a row, so the player sees the same text and only the number below it
    // differs.
    if (const auto* e = As<CatalogDownloadException>(root))
        return {get(e->Error == catalogCheckFailed ? 42001 : 42000)};

    LogError("an unexpected error", error);
    return {get(Unexpected)};
}

// What is done before the game returns to the title; nothing if the player stays.
Function<void()> LeaveFor(ErrorServerity serverity, const std::exception_ptr& error)
{
    // An empty function tells the desk that the player stays. Even a function that does nothing
    // means the title, as in ReturnToTitle.
    if (serverity == ErrorServerity::Recoverable) return {};
    // Nothing in here runs yet. The desk gets the function and the error is captured by value, so
    // it outlives this call.
    return [serverity, error] {
        const bool isCacheDamaged = serverity == ErrorServerity::CashClearAndRebootRequired;
        if (isCacheDamaged) EtcHelper::OutExceptionLog("AssetBundleError", error);
        if (serverity == ErrorServerity::UnHandled) EtcHelper::OutExceptionLog("UnHandledError", error);
        gv::Instance().NoCheckLeaveHome = true;
        if (isCacheDamaged) OrvaneAssetsDownloader::CacheClear();
    };
}

// What the player has just read, while it is on its way back to the caller. A second handler there lets it pass.
struct JustRead {
    std::exception_ptr error;
};

Stream<Unit> HandBack(const std::exception_ptr& error)
{
    return Stream<Unit>::Make([error](const Ptr<Receiver<Unit>>& down) {
        // Set only while End runs, because the handlers further out are called from within it. The
        // former value is put back afterwards, so that one HandBack inside another doesn't wipe
        // the outer one's mark.
        auto& read = Own<JustRead>().error;
        const auto outer = std::exchange(read, error);
        down->End(error);
        read = outer;
    });
}

Stream<Unit> Show(const std::exception_ptr& error, const std::string& message, const std::string& title,
                  ErrorServerity serverity)
{
    // Compares the exception object, not its text. An error that was replaced by a new one on its
    // way out counts as unread and is shown again.
    if (error == Own<JustRead>().error) return Throw<Unit>(error);
    return Own<ErrorDesk>().Show({message, title, LeaveFor(serverity, error)}).FlatMap([error](bool stays) {
        return stays ? HandBack(error) : Empty<Unit>();
    });
}

constexpr const char* plainTitle = "エラー";

}

ErrorInfomation GetErrorMessage(const std::exception_ptr& error, Overrider overrideMessage)
{
    const auto found = Find(error, overrideMessage);
    // Offline, even a Recoverable refusal such as 14005 becomes code 1000, which is UnRecoverable
    // and leads to the title.
    if (!found.dependsOnNetwork || net::IsReachable()) return found.message;
    Log(LogLevel::Debug, "インターネットに接続状態になっている\n上書き前のエラー : " + found.message.Message);
    // The overrider is left out on purpose of this call: it is meant for the original code, and
    // with it the line about the title would be missing.
    return ErrorMessages::Get(NoNetwork);
}

Stream<Unit> errors::Handle(const std::exception_ptr& error, const Overrider& overrideMessage,
                            const std::optional<std::string>& text)
{
    const auto found = GetErrorMessage(error, overrideMessage);
    // A text of the caller replaces the whole message, including the lines about the title and the
    // error code. The serverity still comes from the error, so it decides alone whether the player
    // stays.
    return Show(error, text.value_or(found.Message), text ? plainTitle : found.Title, found.Serverity);
}

Stream<Unit> errors::HandleAside(const std::exception_ptr& error, bool withOwnTitle)
{
    const auto found = GetErrorMessage(error);
    // Show hands the error back if the player stays, and the empty handler swallows it. Detach
    // lets the message live on after this function has returned.
    Show(error, found.Message, withOwnTitle ? found.Title : plainTitle, found.Serverity)
        .Subscribe({}, [](const std::exception_ptr&) {})  // the player has read it, and nobody else wants to know
        .Detach();
    return Empty<Unit>();
}

Stream<Unit> errors::ReturnToTitle()
{
    // The function does nothing but must be there, since an empty one would mean that the player
    // stays. Unlike LeaveFor it neither logs nor sets NoCheckLeaveHome.
    return Own<ErrorDesk>().Show({ErrorMessages::Get(Unexpected).Message, plainTitle, [] {}}).FlatMap([](bool) {
        return Empty<Unit>();
    });
}

std::exception_ptr errors::ToClientError(const std::exception_ptr& error)
{
    int code = unknownBackendError;
    // Looks at the error itself, not at its root cause. Number 1001, for example, becomes an
    // OrvaneClientBaseException with the message "63002", which Find later reads back as a code.
    if (const auto* e = As<BrindleBackendErrorException>(error)) code = CodeOf(e->BackendError);
    if (const auto* e = As<BrindleBackendExceptionException>(error)) code = CodeOf(e->ExceptionCode);
    // Errors without a code of their own go on unchanged, so that their type and cause aren't
    // lost.
    return code == unknownBackendError ? error : std::make_exception_ptr(OrvaneClientBaseException(code));
}

}
