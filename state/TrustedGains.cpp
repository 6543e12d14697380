#include "state/TrustedGains.h"

#include "app/util/StringUtils.h"
#include "state/PlayerNames.h"

namespace game {

namespace {

/// Maximum number of stored gains: far more than a player buys or wins while playing on two saves. Older gains are not
/// carried over.
constexpr int keptPurchases = 500, keptOfOtherKinds = 200;

struct Gain {
    std::string name;
    PlayerCommand command;

    int Kind() const { return CurrentCase(command)->number(); }
    int MaxOfKind() const { return command.has_apply_trusted_purchase_command() ? keptPurchases : keptOfOtherKinds; }
    Time CameOn() const { return ToTime(command.header().created_on()); }
};

/// Returns the gains, the earliest first.
std::vector<Gain> GainsOf(const Player& player) {
    std::vector<Gain> gains;
    for (const TrustedGain& stored : player.trusted_gains())
        if (Gain gain{.name = stored.id()}; gain.command.ParseFromString(stored.command()) && CurrentCase(gain.command))
            gains.push_back(std::move(gain));
    std::ranges::stable_sort(gains, {}, &Gain::CameOn);
    return gains;
}

bool IsRecorded(const Player& player, const std::string& name) {
    return std::ranges::find(player.trusted_gains(), name, &TrustedGain::id) != player.trusted_gains().end();
}

/// Whether the gain was stored and dropped again: it is older than all that are stored of its kind, and their number is
/// at the limit.
bool IsForgotten(const std::vector<Gain>& known, const Gain& gain) {
    const auto first = std::ranges::find(known, gain.Kind(), &Gain::Kind);
    return std::ranges::count(known, gain.Kind(), &Gain::Kind) >= gain.MaxOfKind() && gain.CameOn() < first->CameOn();
}

// --- Older versions stored no purchases. They only counted them, by product.

bool IsPurchase(const Gain& gain) { return gain.command.has_apply_trusted_purchase_command(); }

int CountUnrecorded(const Player& player, const std::vector<Gain>& gains, const std::string& counter, int productEtid) {
    const auto isSame = [productEtid](const Gain& gain) {
        return IsPurchase(gain) && gain.command.apply_trusted_purchase_command().entity_template_id() == productEtid;
    };
    const auto bought = player.counters().find(counter);
    return (bought == player.counters().end() ? 0 : bought->second) - int(std::ranges::count_if(gains, isSame));
}

void AddUnrecorded(const LivePlayer& player, const std::vector<Gain>& known, const Player& other,
                   const std::vector<Gain>& all, std::vector<PlayerCommand>& missing) {
    for (const auto* gains : {&known, &all})
        if (std::ranges::count_if(*gains, IsPurchase) >= keptPurchases) return; // some were dropped: cannot compare
    for (const auto& [counter, count] : other.counters()) {
        const std::string_view prefix = COUNTER_PURCHASED_PREFIX;
        if (!counter.starts_with(prefix)) continue;
        const auto* product =
            player.Templates().GetEntityTemplateByNameThisIsExpensive(std::string_view(counter).substr(prefix.size()));
        if (!product) continue;
        ApplyTrustedPurchaseCommand purchase;
        purchase.set_entity_template_id(product->entity_template_id());
        const int had = CountUnrecorded(player, known, counter, product->entity_template_id());
        for (int i = CountUnrecorded(other, all, counter, product->entity_template_id()); i > had; --i)
            missing.push_back(Command(purchase));
    }
}

PlayerCommand CommandOf(const TrustedGain& gain) {
    PlayerCommand command;
    return command.ParseFromString(gain.command()) ? command : PlayerCommand();
}

bool IsPrizeOfEvent(const TrustedGain& gain) { return CommandOf(gain).has_claim_event_reward_command(); }

// --- The stored command's header holds the metadata of a gain: created_on is when it came, session_id the account that
// has received it, and command_id is set only if the player has yet to be notified.

void SetWhoHasHad(PlayerCommand& command, std::int64_t account) {
    command.mutable_header()->set_session_id(std::to_string(account));
}

void MarkUnnotified(PlayerCommand& command) { command.mutable_header()->set_command_id("untold"); }

// --- Guests. Each of their gains goes to one account only.

constexpr const char* countedPurchases = "counted purchases"; // the id that marks all of them as transferred

bool MayGoTo(std::int64_t account, const TrustedGain& gain) {
    if (gain.id() == countedPurchases) return false;
    const std::int64_t owner = RecipientOf(CommandOf(gain));
    return !owner || owner == account;
}

std::string NameOf(const PlayerCommand& command) {
    const auto* kind = CurrentCase(command);
    const auto name = kind ? NamesOfGains().find(kind->number()) : NamesOfGains().end();
    return name == NamesOfGains().end() ? "" : name->second(command);
}

} // namespace

GainNames& NamesOfGains() {
    static GainNames names;
    return names;
}

void RecordGain(Player& player, const PlayerCommand& command, bool hasBeenNotified) {
    std::string name = NameOf(command);
    if (name.empty() || IsRecorded(player, name)) return;
    PlayerCommand stored = command;
    stored.clear_header();
    *stored.mutable_header()->mutable_created_on() = command.header().created_on();
    if (!hasBeenNotified) MarkUnnotified(stored);
    TrustedGain& gain = *player.add_trusted_gains();
    gain.set_id(std::move(name));
    gain.set_command(stored.SerializeAsString());
    ForgetOldGains(player);
}

bool HasBeenNotified(const PlayerCommand& command) { return command.header().command_id().empty(); }
std::int64_t RecipientOf(const PlayerCommand& command) {
    return client::ParseNumber<std::int64_t>(command.header().session_id()).value_or(0);
}

void ForgetOldGains(Player& player) {
    if (player.trusted_gains_size() <= keptOfOtherKinds) return;
    const std::vector<Gain> all = GainsOf(player);
    std::map<int, int> left;
    for (const Gain& gain : all) ++left[gain.Kind()];
    std::set<std::string> forgotten;
    for (const Gain& gain : all)
        if (int& ofItsKind = left[gain.Kind()]; ofItsKind > gain.MaxOfKind()) --ofItsKind, forgotten.insert(gain.name);
    auto& gains = *player.mutable_trusted_gains();
    gains.erase(std::remove_if(gains.begin(), gains.end(),
                               [&](const TrustedGain& gain) { return forgotten.contains(gain.id()); }),
                gains.end());
}

bool HasGained(const Player& player, const PlayerCommand& command) {
    const std::string name = NameOf(command);
    return !name.empty() && IsRecorded(player, name);
}

std::vector<PlayerCommand> FindMissingGains(const LivePlayer& player, const Player& other) {
    const std::vector<Gain> known = GainsOf(player), all = GainsOf(other);
    std::vector<PlayerCommand> missing;
    for (const Gain& gain : all)
        if (!IsRecorded(player, gain.name) && !IsForgotten(known, gain)) missing.push_back(gain.command);
    AddUnrecorded(player, known, other, all, missing);
    return missing;
}

bool HasBoughtMore(const Player& player, const Player& other) {
    return std::ranges::any_of(player.trusted_gains(), [&](const TrustedGain& gain) {
        return !IsRecorded(other, gain.id()) && MayGoTo(other.id(), gain) &&
               CommandOf(gain).has_apply_trusted_purchase_command();
    });
}

void KeepGains(Player& waiting, const Player& left) {
    for (const TrustedGain& gain : left.trusted_gains())
        if (!IsRecorded(waiting, gain.id()) && MayGoTo(left.id(), gain)) *waiting.add_trusted_gains() = gain;
    if (IsRecorded(left, countedPurchases)) return;
    for (const auto& [counter, count] : left.counters())
        if (counter.starts_with(COUNTER_PURCHASED_PREFIX)) {
            int& highestCount = (*waiting.mutable_counters())[counter];
            highestCount = std::max(highestCount, count);
        }
}

Player HandOverGains(Player& guest, std::int64_t account) {
    Player handed;
    handed.set_id(account);
    if (!IsRecorded(guest, countedPurchases)) {
        guest.add_trusted_gains()->set_id(countedPurchases);
        *handed.mutable_counters() = guest.counters();
    }
    for (TrustedGain& gain : *guest.mutable_trusted_gains()) {
        if (!MayGoTo(account, gain) || IsPrizeOfEvent(gain)) continue;
        PlayerCommand command = CommandOf(gain);
        SetWhoHasHad(command, account);
        gain.set_command(command.SerializeAsString());
        *handed.add_trusted_gains() = gain;
    }
    return handed;
}

void ForgetPrizesOfEvents(Player& player) {
    auto& gains = *player.mutable_trusted_gains();
    gains.erase(std::remove_if(gains.begin(), gains.end(), &IsPrizeOfEvent), gains.end());
}

} // namespace game
