#include "main/Script.h"

#include <charconv>
#include <cmath>
#include <iostream>
#include <sstream>

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenSignals.h"
#include "dice/ThrowDrawings.h"
#include "engine/core/Log.h"
#include "settlement/BuildingSuggestionAI.h"
#include "settlement/SuggestionAi.h"
#include "settlement/focus/FocusedViewManager.h"
#include "standins/PlayedGame.h"
#include "world/camera/CameraOrbitController.h"
#include "world/effects/EffectTrials.h"
#include "world/hud/BottomLockupController.h"
#include "world/parkplay/ParkPlayRegion.h"

using Orvex::StandIns::PlayedGame;

static void Do(const std::string& command, std::istream& words, PlayedGame& played,
               const ScriptCamera& camera) {
    auto word = [&] {
        std::string text;
        if (!(words >> text)) throw std::runtime_error("lacks a word");
        return text;
    };
    auto number = [&] {
        const std::string text = word();
        float value = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value))
            throw std::runtime_error("not a number: " + text);
        return value;
    };
    auto rest = [&] {
        std::string text;
        std::getline(words >> std::ws, text);
        return text;
    };
    if (command == "wait") {
        played.Run(number());
    } else if (command == "for") {
        played.WaitFor(word());
    } else if (command == "open") {
        played.game.device.SignalsFor<Orvex::OpenScreenSignal>().Fire(Orvex::OpenScreenSignal{word()});
    } else if (command == "login") {
        played.LogIn();
    } else if (command == "press") {
        played.ui.Press(word());
        played.Step();
    } else if (command == "tap") {
        played.ui.Tap(word());
        played.Step();
    } else if (command == "type") {
        std::string part = word();
        played.ui.Type(part, rest());
    } else if (command == "drag") {
        std::string part = word();
        float x = number(), y = number();
        played.ui.Drag(part, {x, y});
    } else if (command == "walk") {
        float east = number(), north = number();
        played.outside.plugin.Walk(east, north);
    } else if (command == "zoom") {
        const float factor = number();
        for (auto* orbit : played.game.loop.FindAll<Orvex::CameraOrbitController>()) orbit->ZoomBy(factor);
    } else if (command == "effect") {
        using namespace Orvex;
        const std::string name = word();
        if (!EffectTrials::Play(played.game.Scene().Get<Effects>(), name, int(number())))
            throw std::runtime_error("no such effect, but " + EffectTrials::Names());
    } else if (command == "hud") {
        const auto state = Engine::ParseEnum<Orvex::HudState>(word());
        if (!state) throw std::runtime_error("no such state");
        for (auto* hud : played.game.loop.FindAll<Orvex::BottomLockupController>()) hud->ChangeState(*state);
    } else if (command == "language") {
        auto& texts = played.game.Scene().Get<Orvex::PlatformAPI::LocalizationManager>();
        const auto change = texts.SetLanguage(rest());
        played.WaitUntil([&] { return change.Done(); });
    } else if (command == "parks") {
        for (auto* park : played.game.loop.FindAll<Orvex::ParkPlayRegion>()) park->ShowOutline(true);
    } else if (command == "throws") {
        std::string how;
        words >> how;
        for (auto* throws : played.game.loop.FindAll<Orvex::ThrowController>())
            throws->Host().GetOrAdd<Orvex::ThrowDrawings>().pointerSetsTarget = how == "aim";
    } else if (command == "focus") {
        const std::string name = word();
        const auto vertex = Orvex::ParseHex<Orvex::HexVertIndex>(name);
        if (!vertex) throw std::runtime_error("not a plot: " + name);
        played.game.Scene().Get<Orvex::FocusedViewManager>().Focus(*vertex);
    } else if (command == "ideas") {
        played.game.Scene().Get<Orvex::SuggestionAi>().DebugPrint();
        played.game.Scene().Get<Orvex::BuildingSuggestionAI>().DebugSuggestions();
    } else if (command == "back") {
        played.ui.Back();
    } else if (command == "read") {
        std::cout << played.ui.Read(word()) << '\n';
    } else if (command == "show") {
        std::cout << played.ui.Dump();
    } else if (command == "scene") {
        if (!played.game.scenes.AddScene(word())) throw std::runtime_error("no such scene, or it is open");
    } else if (command == "picture") {
        camera.picture(word());
    } else if (command == "film") {
        const std::string file = word();
        camera.film(file, number());
    } else {
        throw std::runtime_error("no such command; see --help");
    }
}

bool RunScript(const std::string& commands, PlayedGame& played, const ScriptCamera& camera) {
    std::istringstream lines(commands);
    for (std::string line; std::getline(lines, line, ';');) {
        std::istringstream words(line);
        std::string command;
        if (!(words >> command)) continue;
        try {
            Do(command, words, played, camera);
        } catch (const std::exception& failure) {
            Engine::Log::Error(line + ": " + failure.what());
            return false;
        }
    }
    return true;
}
