/*
 * Lets somebody call the server's functions by hand: choose one, edit its request as JSON, send it
 * and read the answer. One table holds all that can be called, both the server's functions, which
 * a macro turns into entries, and a few that are written here. The screen logs in by itself at the
 * start. Call then fills the placeholders in the request, waits for the answer and shows it with
 * its secrets covered.
 */
#include "tools/scenes/api_test.h"

#include <map>

#include "engine/core/guid.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "framework/app/scenes.h"
#include "framework/clock/ntp_date_time.h"
#include "framework/core/time_it.h"
#include "game/data/master_loader.h"
#include "game/data/models/shop.h"
#include "game/server/ask_server.h"
#include "game/server/backend_api.h"
#include "game/server/backend_auth_service.h"
#include "game/server/orvane_authenticator.h"
#include "game/server/server_api.h"
#include "game/shop/purchase/host_iap_manager.h"
#include "game/shop/purchase/purchase_manager.h"
#include "game/state/gv.h"
#include "game/ui/fade_controller.h"
#include "tools/scenes/all_tables.h"

namespace Orvane {

FIELDS(APITest, Back, CallButton, BackendID, Result, Functions, Request)

namespace {

using engine::Json;

// Requests and answers are plain JSON text here, so that functions with quite different types fit
// into one table. Both members are bare function pointers, and a lambda put there can't capture
// anything.
struct Function {
    const char* name;
    std::string (*blank)();  // a request that says nothing yet
    Stream<std::string> (*call)(const std::string& request);
};

// Request and Response follow from the function that is passed in. The text is taken by value,
// because the flow may go on after the caller's string is gone.
template<class Request, class Response>
Flow<std::string> Ask(Stream<Response> (*function)(Request), std::string request)
{
    const auto reply = co_await function(engine::FromJson<Request>(request));
    // The reply goes into the game's state first, as it concerns the player's real data, and only
    // then back as text.
    co_await gv::Instance().Store(reply);
    co_return engine::ToJson(reply);
}

// GetGacha, for one, becomes an entry of that name with an empty Server::GetGachaRequest as its
// blank and ServerAPI::GetGachaAsObservable as its call. The comma at the end lets further entries
// follow the lists directly.
#define FUNCTION(Name)                                                      \
    Function{#Name, [] { return engine::ToJson(Server::Name##Request{}); }, \
             [](const std::string& request) { return AsStream(Ask(&ServerAPI::Name##AsObservable, request)); }},

// ---- What isn't a function of the game's server ----

struct NameRequest {
    std::string Name;
};
FIELDS(NameRequest, Name)

struct ShopRequest {
    std::string ShopID, ItemID;  // without an item: all that the shop has
};
FIELDS(ShopRequest, ShopID, ItemID)

struct Part {
    ItemType Type = {};
    std::string ID;
    int Count = 0;
};
FIELDS(Part, Type, ID, Count)

struct Ware {
    std::string Shop, Item;
    std::vector<Part> Cost, Acquire;
};
FIELDS(Ware, Shop, Item, Cost, Acquire)

struct Payment {
    // Serves as request and as answer. Of a request only ProductID is read; Pending tells
    // something only in the answer.
    std::string ProductID;
    bool Pending = false;
};
FIELDS(Payment, ProductID, Pending)

struct Clocks {
    std::string NTPDateTime, BackendDateTime;
};
FIELDS(Clocks, NTPDateTime, BackendDateTime)

Ware Describe(const Models::ShopDetail& shop, const Models::ShopItem& item)
{
    Ware ware{shop.Name, item.ID + " " + item.Name, {}, {}};
    for (const auto& cost : item.ShopItemCost.Parameters) ware.Cost.push_back({cost.ItemType, cost.ID, cost.Count});
    for (const auto& content : item.ShopItemGroup.Parameters) {
        // A content without an item is a character, and its ID is shown instead.
        ware.Acquire.push_back(
            {content.ItemType, content.Item ? content.Item->ID : content.Character.ID, content.Count});
    }
    return ware;
}

// Answers from the master data alone, without the server. A shop that isn't there gives an empty
// list, not an error.
Stream<std::string> ShowShop(const std::string& request)
{
    const auto asked = engine::FromJson<ShopRequest>(request);
    std::vector<Ware> wares;
    for (const auto& shop : MasterLoader::GetMaster<Models::Shop>("SHPCatalogue")->Shops) {
        if (shop->ID != asked.ShopID) continue;
        for (const auto& item : shop->ShopItems) {
            if (asked.ItemID.empty() || item->ID == asked.ItemID) wares.push_back(Describe(*shop, *item));
        }
    }
    return Return(engine::ToJson(wares));
}

Stream<std::string> ChangeName(const std::string& request)
{
    return gv::Instance()
        .Authenticator()
        .UpdateUserTitleDisplayName(engine::FromJson<NameRequest>(request).Name)
        .Map([](const std::string& name) { return engine::ToJson(NameRequest{name}); });
}

Flow<std::string> Pay(std::string request)
{
    co_await PurchaseManager::Initialize();
    auto& store = HostIAPManager::Instance();
    const auto result = co_await store.Purchase(engine::FromJson<Payment>(request).ProductID);
    // A pending purchase is left unconfirmed and only reported as pending.
    if (!result.Pending) store.Comfirm(result.Purchase);
    co_return engine::ToJson(Payment{result.Purchase.ProductID, result.Pending});
}

Flow<std::string> AskClocks()
{
    Clocks clocks;
    // If the time server fails, its error takes the place of the time and the backend is still
    // asked. An error of the backend isn't caught here and ends the whole request.
    try {
        const auto watch = HostTimeIt::Create("NTPDateTime");
        clocks.NTPDateTime = (co_await NTPDateTime().Now()).ToString();
    } catch (const std::exception& error) {  // a device may know no time server
        clocks.NTPDateTime = error.what();
    }
    // The first watch has ended with its block, so this one doesn't include the wait for the time
    // server.
    const auto watch = HostTimeIt::Create("BackendDateTime");
    clocks.BackendDateTime = (co_await BackendAPI::GetTime()).Time.ToString();
    co_return engine::ToJson(clocks);
}

// The order matters: OnStart fills the list on the screen from this table, and the place chosen
// there is used as the index here.
const Function functions[] = {
    GAME_FUNCTIONS(FUNCTION) INVITE_FUNCTIONS(FUNCTION)
        Function{"DisplayName", [] { return engine::ToJson(NameRequest{"ソラボル"}); }, ChangeName},
    Function{"Shop", [] { return engine::ToJson(ShopRequest{"SHP01", ""}); }, ShowShop},
    Function{"Payment", [] { return engine::ToJson(Payment{"com.nimbra.skyvault.orb60"}); },
             [](const std::string& request) { return AsStream(Pay(request)); }},
    Function{"Clocks", [] { return std::string("{}"); }, [](const std::string&) { return AsStream(AskClocks()); }}};
#undef FUNCTION

// What there is to ask with the content as it is.
const std::map<std::string_view, const char*> examples = {
    {"SetAgeZone", R"({"Age":2})"},
    {"UpdateProfile", R"({"FavoriteCharacterID":"CHR1008001","FavoriteCharacterID2":"CHR1073002","Name":"ソラボル"})"},
    {"UpdateTutorialStep", R"({"Step":"Finish"})"},
    {"Draw10", R"({"DrawRequest":{"GachaID":"GAH002","UniqueID":"?"}})"},
    {"GetGacha", R"({"ID":"GAH002"})"},
    {"Run", R"({"QuestID":"QST1001001","InviteFollowCount":1,"TeamMemberCount":1})"},
    {"Finish",
     R"({"QuestData":{"ClearTime":10,"RunBonuses":[10,20,1,10,5,1,1],"IsNoDamage":true,"TeamMemberCount":1}})"},
    {"Strengthen", R"({"CharacterID":"CHR1008001","ConsumeItems":[{"ItemID":"ITM2000001","Count":1}]})"},
    {"Evolve", R"({"CharacterID":"CHR1008001"})"},
    {"Burst", R"({"CharacterID":"CHR1008001"})"},
    {"StrengthenForSkill", R"({"CharacterID":"CHR1008001","StrengthenSkillType":0})"},
    {"ReleasePanel", R"({"CharacterID":"CHR1008001","ReleasePanelIDs":["CGB100800102"]})"},
    {"Accept", R"({"TeamCode":"","UserID":"","Key":"!"})"},
    {"Reject", R"({"TeamCode":"","UserID":"","Key":"!"})"},
    {"Buy", R"({"ShopID":"SHP01","ItemID":"SPT0100001","Count":1})"}};

// Whoever looks over one's shoulder shall not learn how to be this player.
Json Hidden(const Json& answer)
{
    // Goes down through lists and objects and builds a new answer, with keys and order as they
    // were. Anything that is neither comes back unchanged.
    if (answer.IsList()) {
        Json::List list;
        for (const auto& item : answer.Items()) list.push_back(Hidden(item));
        return list;
    }
    if (!answer.IsObject()) return answer;
    Json::Object object;
    for (const auto& [key, value] : answer.Members()) {
        const auto low = engine::ToLower(key);
        // The case of the key doesn't matter: a text under "SessionTicket" is covered because the
        // key ends in "ticket". "token" has to be the whole key, so "TokenCount" stays readable.
        const bool isSecret = value.IsString() && (low.ends_with("nonce") || low.ends_with("ticket") || low == "token");
        object.emplace_back(key, isSecret ? Json("…") : Hidden(value));
    }
    return object;
}

}

void APITest::OnStart()
{
    std::vector<std::string> names;
    for (const auto& function : functions) names.emplace_back(function.name);
    Functions->SetOptions(std::move(names));
    // Every choice replaces the text of the request, and with it whatever was edited there.
    Functions->Values().Subscribe([this](int function) { ShowExample(function); }).AddTo(this);
    Bind(CallButton, MenuButtonType::Common, [this] { return Call(); });
    Bind(Back, MenuButtonType::Common, [this] { return Leave(); });
    LogIn().Subscribe().AddTo(this);
}

Flow<Unit> APITest::LogIn()
{
    // Has to come before Authenticate, as do the tables. The service's ID and name are read only
    // once the login is through.
    BackendAPI::Current().TitleID = Accounts::TitleID;  // nobody has come here through the game's start
    co_await tools::LoadAllTables();
    co_await AskServer([] { return BackendAuthService::Instance().Authenticate(gv::Instance().Authenticator()); });
    const auto& service = BackendAuthService::Instance();
    BackendID->SetText(service.BackendID() + "  " + service.DisplayName);
}

void APITest::ShowExample(int function)
{
    const auto& chosen = functions[function];
    const auto example = examples.find(chosen.name);
    // "Buy" has an example with real IDs to start from; "Clocks" has none and shows its blank,
    // "{}".
    Request->SetText(example == examples.end() ? chosen.blank() : example->second);
}

Flow<Unit> APITest::Call()
{
    const auto& function = functions[Functions->Value()];
    // The quotes are part of the placeholder, so a question mark within a longer text stays. "?"
    // becomes a new ID with each call, which lets the same request be sent again as a new one.
    auto request = engine::Replace(Request->Text(), "\"?\"", "\"" + engine::Guid::NewGuid().ToString() + "\"");
    // "!" stands for the key from the last "Create", so an invitation can be made first and then
    // accepted or rejected without copying the key by hand.
    request = engine::Replace(request, "\"!\"", "\"" + _inviteKey + "\"");
    if (std::string_view(function.name) == "Login") {
        // Whatever was typed for "Login" is dropped in favour of the current session's ticket.
        request = engine::ToJson(Server::LoginRequest{BackendAPI::Current().SessionTicket});
    }
    Result->SetText(engine::Format("Call {0} API...", function.name));
    // AskServer is given a way to make the call, not a call already under way. Defer starts it on
    // subscription, and the inner lambda holds its own copies of the function and the request.
    const auto answer = co_await AskServer([&] { return Defer([=] { return function.call(request); }); });
    if (std::string_view(function.name) == "Create") {
        // Read from the answer as it came, since Hidden changes only what is shown.
        _inviteKey = engine::FromJson<Server::CreateResponse>(answer).Key;
    }
    Result->SetText(Hidden(Json::Parse(answer)).Text());
}

Flow<Unit> APITest::Leave()
{
    co_await SceneTransitionController::Transition("Startup", std::make_shared<FadeWhiteColorTransitionController>());
}

}
