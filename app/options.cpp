/*
 * Turns the command line into an Options that is ready to use. One pass over the arguments fills
 * Options and a few locals, and what depends on several options, such as the seed and the data
 * folder, is settled only after the loop, so that it doesn't hang on their order. Paths become
 * absolute here, because main changes the working folder right afterwards. A name or value that
 * can't be read ends as an ArgumentException, which main prints together with Usage.
 */
#include "app/options.h"

#include <filesystem>
#include <random>

#include "engine/core/encoding.h"
#include "engine/core/exception.h"
#include "engine/core/process.h"
#include "engine/core/text.h"

using namespace engine;

// A new option needs its line here as well as its branch in ReadOptions.
const char* const Usage = R"(./play [--data DIR] [--seed N] [--now DATE] [--scene NAME]   plays in a window
./play --serve PORT [--data DIR]    answers games of other processes; their rooms are on the next port
./play --server ADDRESS ...         plays there: http://127.0.0.1:PORT, or https://HOST:PORT on another device
./play --journey FILE [--shots DIR] [--window] ...           plays a written journey, without a window unless asked

  --data DIR    where preferences and the services' data lie; an empty folder is a new player.
                Without it they lie in ~/.local/share/skyvault, and those of --serve in skyvault-server beside it;
                a journey keeps nothing
  --seed N      fixes all chance
  --now DATE    the date at which the clocks start
  --scene NAME  begins in this scene
  --skip-tutorial    who is new begins at home, not with his first run; for those of a server it is said to --serve
  --certificate FILE, --key FILE    let other devices reach --serve, over HTTPS; theirs trust the certificate
                                    by --server ADDRESS --certificate FILE
  --link LINK   with which another app or a page opens the game: skyvault://inviteteam?CODE
  --shots DIR   where a journey's pictures go; '' for none
)";

namespace {

// Where this device keeps what belongs to a player.
std::string UserFolder(const std::string& name)
{
    // A variable that is set but empty counts as not set. With neither of them the result is
    // empty, and Progress in main then keeps no folder at all.
    const auto chosen = GetVariable("XDG_DATA_HOME").value_or("");
    const auto home = GetVariable("HOME").value_or("");
    if (chosen.empty() && home.empty()) return {};
    return (chosen.empty() ? home + "/.local/share" : chosen) + "/" + name;
}

// Paths are the player's, who may stand anywhere.
std::string Absolute(const std::string& path)
{
    // Empty stays empty, since an empty folder has a meaning of its own. The path is tidied as
    // text, so it needn't exist yet: "../a" told in /x/y becomes /x/a.
    return path.empty() ? path : std::filesystem::absolute(path).lexically_normal().string();
}

}

Options ReadOptions(int count, char** arguments)
{
    Options options;
    service::ServeSettings serve;
    std::optional<std::string> data;
    std::optional<std::uint64_t> seed;
    const auto take = [&](const std::string& name, const std::string& value) {
        if (name == "--journey") {
            options.journey = Absolute(value);
        } else if (name == "--shots") {
            options.shots = value.empty() ? "" : Absolute(value);
        } else if (name == "--data") {
            data = Absolute(value);
        } else if (name == "--link") {
            options.link = value;
        } else if (name == "--seed") {
            seed = ParseNumber<std::uint64_t>(value);
        } else if (name == "--now") {
            options.now = DateTime::Parse(value);
        } else if (name == "--serve") {
            serve.Port = ParseNumber<std::uint16_t>(value);
            // Further down, a port other than 0 is the sign that --serve was given.
            if (serve.Port == 0) throw ArgumentException("0 is no port.");
        } else if (name == "--server") {
            options.server = value;
        } else if (name == "--certificate") {
            serve.Tls.Certificate = Absolute(value);
        } else if (name == "--key") {
            serve.Tls.Key = Absolute(value);
        } else if (name == "--scene") {
            options.scene = value;
        } else {
            throw ArgumentException("There is no such option.");
        }
    };
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        if (name == "--help") {
            // What was read so far is enough, for main prints the usage and leaves before it looks
            // at anything else.
            options.help = true;
            return options;
        }
        if (name == "--skip-tutorial") {
            serve.Services.IsTutorialSkipped = options.skipTutorial = true;
            continue;
        }
        if (name == "--window") {
            options.window = true;
            continue;
        }
        // Options without a value were dealt with above, so the last argument can't be a name that
        // gets this far.
        if (i + 1 == count) throw ArgumentException("unknown or without a value: " + name);
        try {
            take(name, arguments[++i]);
        } catch (const Exception& error) {
            // What is thrown while a value is read doesn't name its option, so the name goes in
            // front: "--serve: 0 is no port."
            throw ArgumentException(name + ": " + error.Message());
        }
    }
    // A journey without --seed gets 1, so that chance falls the same way each time it is played.
    options.engine.seed = seed ? *seed : options.journey ? 1 : std::random_device()();
    // Only a missing --data gets the default. One that was given as '' holds an empty string and
    // stays as it is.
    if (!data && !options.journey) data = UserFolder(serve.Port ? "skyvault-server" : "skyvault");
    options.engine.data = data.value_or("");
    if (serve.Port) {
        serve.Services.Folder = options.engine.data;
        // The optional itself is handed on, not the number drawn above: without --seed the
        // services are told of none.
        serve.Services.Seed = seed;
        options.serve = serve;
    }
    // Each server has players of its own, and this device a key for each.
    if (!options.server.empty() && !options.engine.data.empty()) {
        options.engine.data += "/" + EscapeUri(options.server);
    }
    // Asked only after the loop, since --server may come behind --skip-tutorial.
    if (options.skipTutorial && !options.server.empty()) {
        throw ArgumentException("--skip-tutorial: the server decides that, if it is said to --serve.");
    }
    options.certificate = serve.Tls.Certificate;
    return options;
}
