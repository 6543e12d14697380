#include "app/GameState.h"

#include "app/ExperimentNames.h"
#include "app/RemoteValues.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

#include <boost/algorithm/string/case_conv.hpp>

#include <thread>

using platform::Devices;

namespace client {

namespace {

constexpr std::string_view lastGameDifficulty = "LastGameDifficulty",
                           lastChallengesDifficulty = "LastChallengesDifficulty";

const std::thread::id mainThread = std::this_thread::get_id();

std::string StoredOrDefault(std::string_view key, std::string_view fallback) {
    const std::string stored = Devices::Get().store.preferences.GetString(key);
    return stored.empty() ? std::string(fallback) : stored;
}

} // namespace

std::string GameState::CurrentGameDifficulty() {
    const int variant = RemoteValues::Variant(ExperimentNames::CuratedLevelFTUE, 0);
    return StoredOrDefault(lastGameDifficulty, variant == 2 ? "Medium" : variant == 3 ? "Hard" : "Easy");
}
void GameState::SetCurrentGameDifficulty(std::string_view difficulty) {
    Devices::Get().store.preferences.SetString(lastGameDifficulty, difficulty);
}

std::string GameState::CurrentChallengesDifficulty() { return StoredOrDefault(lastChallengesDifficulty, "Hard"); }
void GameState::SetCurrentChallengesDifficulty(std::string_view difficulty) {
    Devices::Get().store.preferences.SetString(lastChallengesDifficulty, difficulty);
}

bool GameState::IsAdRestrictedDevice() {
    const auto facts = Devices::Get().host.Facts();
    const std::string model = boost::to_upper_copy(facts.model), system = boost::to_upper_copy(facts.system);
    constexpr std::string_view restricted[] = {"XIAOMI", "REDMI", "MOTO G", "MOTO PLAY", "ONEPLUS NORD N200"};
    return system.starts_with("ANDROID OS 9") ||
           std::ranges::any_of(restricted, [&](std::string_view name) { return model.contains(name); });
}

bool GameState::ShouldAdRestrictDevice() {
    return IsAdRestrictedDevice() && RemoteValues::Variant(ExperimentNames::AdRestrictLowendDevices01, 0) > 0;
}

bool GameState::IsMainThread() { return std::this_thread::get_id() == mainThread; }

} // namespace client
