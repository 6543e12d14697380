// Developer tools that change the player: inventory, progress and experiments.
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "devtools/AdminCommand.h"
#include "devtools/DeveloperTools.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/crowns_chest/CrownsChest.h"
#include "economy/promo_codes/PromotionCodeEntryDialog.h"
#include "economy/regenerating_resource/RegeneratingResource.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "services/identity/UserAccountManager.h"
#include "state/experiments/ExperimentDeviceRestrictions.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ForeignGameState.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/RemoteConfigurationManager.h"
#include "state/Resources.h"
#include "state/WordStages.h"
#include "tutorial/UXScriptManager.h"
#include "ui/dialogs/ConfirmDialog.h"

namespace client {
namespace {

namespace KnownETs = game::KnownETs;
using game::AdminCommand;
using game::CommandScope;
using ButtonGroup = DeveloperTools::ButtonGroup;

const platform::Log playerToolsLog("client.DeveloperSettingsDialog");

constexpr int coinsToAdd = 10000;
constexpr const char* adsCounter = "admin_ads_disabled";

void RunCommand(game::PlayerCommand command) { WrapErrors(Enqueue(std::move(command))); }

platform::Task<void> ForgetPlayer() {
    if (!co_await ConfirmDialog::DisplayWarning("This will delete ALL your saved data and start over")) co_return;
    playerToolsLog.Error("Forgetting Player");
    platform::Devices::Get().store.preferences.DeleteAll();
    if (const auto& accounts = ServiceLocator::UserAccountManager) accounts->DangerFlushLocalIdentity();
    co_await ServiceLocator::SimulationManager->Reset();
    RestartGame();
}

platform::Task<void> StartOver() {
    if (!co_await ConfirmDialog::DisplayWarning("This will delete ALL your saved data and start over")) co_return;
    playerToolsLog.Error("Resetting player account!");
    co_await ServiceLocator::SimulationManager->Reset();
    RestartGame();
}

// --- Inventory

std::string AmountOf(const game::EntityTemplate& record) {
    const auto& player = *GameState::Player;
    const int etid = record.entity_template_id();
    const auto now = GameTime::Now();
    std::string text = fmt::format("{}: {}", player.Templates().GetEntityTemplateName(etid),
                                   game::GetResourceValue(player, etid, now));
    if (Contains(record.tags(), int(game::RegeneratingResource)))
        text += fmt::format(", Next in: {}", game::GetSecondsUntilNextResource(player, etid, now));
    return text;
}

void SetResource(int etid, int amount) { RunAction("SetResource", etid, amount); }

std::vector<DeveloperRow> Inventory() {
    std::vector<DeveloperRow> rows;
    for (const auto* name : {"e_resource_coin", "e_resource_gems", "e_resource_reward_pass", "e_resource_xp",
                             "e_resource_swap", "e_resource_time_extend"}) {
        const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
        if (!record) continue;
        const int etid = record->entity_template_id();
        DeveloperRow row{AmountOf(*record), {}};
        for (const int step : {-100, -10, -1, 1, 10, 100})
            row.buttons.push_back(
                {fmt::format("{:+}", step), [etid, step] {
                     SetResource(etid, step + game::GetResourceValue(*GameState::Player, etid, GameTime::Now()));
                 }});
        row.buttons.push_back(
            {"Set", [etid] { WrapErrors(AskNumber([etid](int amount) { SetResource(etid, amount); })); }});
        row.buttons.push_back({"0", [etid] { SetResource(etid, 0); }});
        rows.push_back(std::move(row));
    }
    return rows;
}

// --- Experiments. Changed variants are stored here until the developer saves them, since saving restarts the game.

struct Overrides {
    std::map<std::string, int> variants;
    std::weak_ptr<game::LivePlayer> player;
    // Tells which experiments are disabled on this device. Kept when the page is updated, since a new object would
    // report these experiments to analytics again.
    std::shared_ptr<ExperimentDeviceRestrictions> restrictions;
};

Overrides& GetEditedOverrides() {
    static Overrides edited;
    if (edited.player.lock() != GameState::Player) {
        const auto& stored = GameState::Player->record.experiment_overrides();
        edited = {{stored.begin(), stored.end()},
                  GameState::Player,
                  std::make_shared<ExperimentDeviceRestrictions>(platform::Devices::Get().host.Facts())};
        edited.restrictions->LoadInstrumentationConfiguration(GameState::RawInstrumentationConfiguration);
    }
    return edited;
}

platform::Task<void> SaveExperiments() {
    ServiceLocator::SimulationManager->SetPersistenceEnabled(true);
    co_await Enqueue(game::CreateSetExperimentOverridesCommand(GetEditedOverrides().variants));
    RestartGame();
}

std::vector<DeveloperRow> Experiments() {
    std::vector<DeveloperRow> rows{{"Overrides take effect after a restart.",
                                    {{"Save and restart", [] { WrapErrors(SaveExperiments()); }, true},
                                     {"Clear all", [] { GetEditedOverrides().variants.clear(); }}}}};
    // The descriptions of all experiments, by name.
    std::map<std::string, std::string_view, std::greater<>> descriptions;
#define NAME(constant, name, description) descriptions.emplace(name, description);
    EXPERIMENT_NAMES(NAME)
    UNUSED_EXPERIMENT_NAMES(NAME)
#undef NAME
    const auto& player = *GameState::Player;
    for (const auto& [name, description] : descriptions) {
        const auto playerOverride = GetEditedOverrides().variants.find(name);
        rows.push_back(
            {fmt::format("{}: {}\n{}; configured {}, override {}{}", name,
                         game::GetExperimentVariant(player, ExperimentName(name)),
                         description.empty() ? "not used by the game yet" : description,
                         ServiceLocator::RemoteConfiguration->GetQXInt(name),
                         playerOverride == GetEditedOverrides().variants.end() ? "-"
                                                                               : std::to_string(playerOverride->second),
                         GetEditedOverrides().restrictions->IsExperimentDisabledByDeviceRestriction(name)
                             ? ", disabled on this device"
                             : ""),
             {{"Set",
               [name = name] {
                   WrapErrors(AskNumber([name](int variant) { GetEditedOverrides().variants[name] = variant; }));
               }},
              {"Clear", [name = name] { GetEditedOverrides().variants.erase(name); }}}});
    }
    return rows;
}

// --- Actions, which run as commands

void SetResourceAmount(int etid, CommandScope& scope, int target = 0) {
    const int balance = game::GetResourceValue(scope.player, etid, scope.now);
    game::GrantResource(scope.player, etid, target - balance, scope.now,
                        scope.CreateContext(game::GrantContextType::Admin));
}

void AddTurns(CommandScope& scope, int turns) {
    auto& record = scope.player.record;
    record.set_turns_since_ad_free_prompt_bundle(record.turns_since_ad_free_prompt_bundle() + turns);
    record.set_turns_completed(record.turns_completed() + turns);
    game::IncTurnsCompletedForFeatures(scope.player, turns);
    record.set_daily_turns_completed(record.daily_turns_completed() + turns);
    for (auto& [id, presentation] : *record.mutable_forced_presentations())
        presentation.set_turns_since_last_forced_interstitial(presentation.turns_since_last_forced_interstitial() +
                                                              turns);
}

/// Completes `amount` word levels, beginning with the one that the player played last.
void JumpLevels(CommandScope& scope, int amount) {
    game::Player& record = scope.player.record;
    const auto referenceOf = [&](int level) {
        return game::FindComponent<game::WordLevelReferenceComponent>(scope.player, level);
    };
    int level = record.last_level_attempted() > 0 ? record.last_level_attempted() : KnownETs::FirstLevelEtid;
    for (const auto* reference = referenceOf(level); reference && amount > 0; --amount) {
        const auto* stage = scope.player.Templates().GetEntityTemplateById(reference->stage_id());
        if (!stage) return;
        const game::EntityInstance* stageState = game::GetStageState(scope.player, reference->stage_id());
        game::EntityInstance& instance = stageState
                                             ? record.mutable_level_progression_state()->at(stageState->instance_id())
                                             : game::StartStage(scope.player, *stage);
        game::WordLevelPersistentState& state = game::StartLevel(instance, level, scope.now);
        state.set_completed(true);
        state.set_has_ever_been_completed(true);
        record.set_last_level_attempted(level);
        auto& history = *record.mutable_player_history();
        history.set_total_levels_completed(history.total_levels_completed() + 1);
        level = reference->next_level_id();
        const auto* next = referenceOf(level);
        if (next && next->stage_id() != reference->stage_id())
            history.set_total_stages_completed(history.total_stages_completed() + 1);
        reference = next;
    }
}

void AddActions(DeveloperTools& tools) {
    tools.Action("JumpLevels",
                 [](const AdminCommand& command, CommandScope& scope) { JumpLevels(scope, command.int_argument()); });
    tools.Action("TestInlineResource", [](auto&, CommandScope& scope) {
        const auto* list = scope.player.Templates().GetEntityTemplateByNameThisIsExpensive("e_test_inline_loot_grant");
        if (!list) return;
        const auto grantResult = game::ProcessGrantList(scope.player, list->entity_template_id(), scope.now,
                                                        scope.CreateContext(game::GrantContextType::Admin));
        for (const game::Grant& grant : grantResult.AllGrants)
            playerToolsLog.Info("{} x{}", scope.player.Templates().GetEntityTemplateName(grant.grant_subject_id()),
                                grant.grant_amount());
    });
    tools.Action("CreateFakeAdjustId", [](const AdminCommand& command, CommandScope& scope) {
        (*scope.player.record.mutable_rewarded_dev_faked_adjust_ids())[command.int_argument()] =
            command.string_argument2();
    });
    tools.Action("ResetDailyBonus", [](auto&, CommandScope& scope) { scope.player.record.clear_daily_bonus(); });
    tools.Action("ResetLeagueRewards", [](auto&, CommandScope& scope) { scope.player.record.clear_league_rewards(); });
    tools.Action("ToggleLetterCheat", [](auto&, CommandScope& scope) {
        const bool isOn = game::GetCounterValue(scope.player, "letter_cheat") >= 1;
        game::SetCounter(scope.player, "letter_cheat", !isOn);
    });
    tools.Action("ZeroCoins", [](auto&, CommandScope& scope) {
        for (const int etid : {KnownETs::Coins, KnownETs::ResourceGems}) SetResourceAmount(etid, scope);
    });
    tools.Action("SetResource", [](const AdminCommand& command, CommandScope& scope) {
        SetResourceAmount(command.int_argument(), scope, command.int_argument2());
    });
    tools.Action("AddTotalMatches", [](auto&, CommandScope& scope) {
        for (const auto* counter : {game::Counter_MatchesStarted, "Debug_TotalMatches"})
            game::IncrementCounter(scope.player, counter, 1);
    });
    tools.Action("AddTurnsCompleted",
                 [](const AdminCommand& command, CommandScope& scope) { AddTurns(scope, command.int_argument()); });
    tools.Action("SkipFTUE", [](auto&, CommandScope& scope) {
        game::IncrementCounter(scope.player, game::Counter_MatchesStarted, 10);
        scope.player.record.set_days_since_dj_unlocked(3);
        auto& record = scope.player.record;
        record.set_turns_completed(record.turns_completed() + 50);
        game::IncTurnsCompletedForFeatures(scope.player, 50);
        record.set_turns_since_ad_free_prompt_bundle(record.turns_since_ad_free_prompt_bundle() + 50);
        // Ends the login calendar that new players get in their first week.
        record.mutable_daily_login_calendar_state()->set_is_eligible_v2(false);
    });
    tools.Action("SetSoloEngagement", [](const AdminCommand& command, CommandScope& scope) {
        (*scope.player.record.mutable_engagement_mod_values())["solo_mode"] = float(command.int_argument());
        game::SetTimer(scope.player, "solo_mode_engagement_set", std::int64_t(ToUnixTime(scope.now)));
    });
    tools.Action("ResetProgressionQuest",
                 [](auto&, CommandScope& scope) { scope.player.record.clear_progression_quest_state(); });
}

// --- Buttons

/// Gives power-ups, or discounts on power-ups. Both expire after one to three minutes. For discounts, `amount` is the
/// percentage.
void GrantPowerUps(game::GrantType type, int amount) {
    constexpr std::pair<int, int> durations[] = {{KnownETs::PowerUpTimeExtend, 60},
                                                 {KnownETs::PowerUpHint, 70},
                                                 {KnownETs::PowerUpSwap, 80},
                                                 {KnownETs::SoloPowerupRevealWrong, 60},
                                                 {KnownETs::SoloPowerupRevealHint, 120},
                                                 {KnownETs::SoloPowerupRevealLetters5, 180}};
    std::vector<game::Grant> grants;
    for (const auto& [etid, seconds] : durations) grants.push_back(game::MakeGrant(type, etid, amount, seconds));
    RunCommand(game::CreateRewardGrantsCommand(grants, game::GrantContextType::Admin));
}

/// Shows the animation of a chest with sample rewards. The player does not receive them.
void TestChestOpen() {
    using enum game::GrantType;
    WrapErrors(
        ChestOpenedDialog::Display({game::MakeGrant(ResourceGrant, KnownETs::ResourceGems, 3),
                                    game::MakeGrant(DiscountedResourceGrant, KnownETs::PowerUpHint, 50, 900),
                                    game::MakeGrant(ExpiringResourceGrant, KnownETs::PowerUpSwap, 1, 600),
                                    game::MakeGrant(ResourceGrant, KnownETs::Coins, 25),
                                    game::MakeGrant(ExpiringResourceGrant, KnownETs::PowerUpTimeExtend, 1, 900)}));
}

const DeveloperTools playerTools([](DeveloperTools& tools) {
    AddActions(tools);
    tools.Button("Forget Me", [] { WrapErrors(ForgetPlayer()); }, ButtonGroup::Common, true);
    tools.Button("Start Over", [] { WrapErrors(StartOver()); }, ButtonGroup::Rare, true);
    tools.Button(
        "+x Levels", [] { WrapErrors(AskNumber([](int levels) { RunAction("JumpLevels", levels); })); },
        ButtonGroup::Rare);
    tools.Button("Inline Loot", [] { RunAction("TestInlineResource"); }, ButtonGroup::Rare);
    tools.Button("Reset Bonus", [] { RunAction("ResetDailyBonus"); }, ButtonGroup::Rare);
    tools.Button("+1 Crown", [] { RunCommand(game::CreateClaimW2ECrownRewardCommand()); }, ButtonGroup::Rare);
    tools.Button(
        "Command Test", [] { RunCommand(game::CreateTestCounterCommand("test_counter", 2)); }, ButtonGroup::Rare);
    tools.Button(
        "Foreign Keys",
        [] {
            const auto number = [] { return std::to_string(Random::Shared().Next(1000)); };
            RunCommand(game::CreateSetForeignGameStateCommand({{"testkey" + number(), "testvalue" + number()}}));
            RunCommand(game::CreateSetForeignGameStateKeyCommand("testkey" + number(), "testvalue" + number()));
        },
        ButtonGroup::Rare);
    tools.Button("Promo Code", [] { WrapErrors(PromotionCodeEntryDialog::Display()); }, ButtonGroup::Rare);
    tools.Button(
        "Skip FTUE",
        [] {
            // If the player is in a match, skipping the tutorial must not delete the practice matches.
            const bool isPlaying = GameState::Gameboard.lock() != nullptr;
            if (ServiceLocator::UXScripts) WrapErrors(ServiceLocator::UXScripts->SkipTutorial(isPlaying));
            RunAction("SkipFTUE");
        },
        ButtonGroup::Common);
    // This page is marked as dangerous, because its button for saving restarts the game.
    tools.Page("Experiments", &Experiments, ButtonGroup::Common, true);
    tools.Button(
        "Add Coins",
        [] {
            PlayClip("AdminAction");
            RunCommand(game::CreateResourceGrantCommand(KnownETs::Coins, coinsToAdd));
        },
        ButtonGroup::Common);
    tools.Page("Inventory", &Inventory, ButtonGroup::Common);
    tools.Button(
        "Toggle Ads",
        [] {
            const bool areOff = game::GetCounterValue(*GameState::Player, adsCounter) >= 1;
            RunCommand(game::CreateSetAdminCounterCommand(adsCounter, !areOff));
        },
        ButtonGroup::Common);
    tools.Button("Letter Cheat", [] { RunAction("ToggleLetterCheat"); }, ButtonGroup::Common);
    tools.Button(
        "+x Turns", [] { WrapErrors(AskNumber([](int turns) { RunAction("AddTurnsCompleted", turns); })); },
        ButtonGroup::Common);
    tools.Button("+1 Match", [] { RunAction("AddTotalMatches"); });
    tools.Button("Zero Coins", [] { RunAction("ZeroCoins"); });
    tools.Button(
        "Solo Engage", [] { WrapErrors(AskNumber([](int value) { RunAction("SetSoloEngagement", value); })); },
        ButtonGroup::Rare);
    tools.Button("Give Timed PUs", [] { GrantPowerUps(game::GrantType::ExpiringResourceGrant, 1); }, ButtonGroup::Rare);
    for (const int percentage : {10, 50})
        tools.Button(
            fmt::format("Give {}% PUs", percentage),
            [percentage] { GrantPowerUps(game::GrantType::DiscountedResourceGrant, percentage); }, ButtonGroup::Rare);
    tools.Button("Test Chest Open", &TestChestOpen, ButtonGroup::Rare);
});

} // namespace
} // namespace client
