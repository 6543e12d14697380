#include "state/TrustedGains.h"

#include "app/util/StringUtils.h"
#include "state/PlayerNames.h"

namespace game {

namespace {

/// Maximum number of purchases that a save remembers, and maximum number for each other type of gain, such as promotion
/// codes.
constexpr int maxPurchases = 500, maxOfOtherKinds = 200;

struct Gain {
    std::string name;
    PlayerCommand command;

    int Kind() const { return CurrentCase(command)->number(); }
    int MaxOfKind() const { return command.has_apply_trusted_purchase_command() ? maxPurchases : maxOfOtherKinds; }
    Time GrantedOn() const { return ToTime(command.header().created_on()); }
};

/// Returns the stored gains, starting with the oldest.
std::vector<Gain> GainsOf(const Player& player) {
    std::vector<Gain> gains;
    for (const TrustedGain& stored : player.trusted_gains())
        if (Gain gain{.name = stored.id()}; gain.command.ParseFromString(stored.command()) && CurrentCase(gain.command))
            gains.push_back(std::move(gain));
    std::ranges::stable_sort(gains, {}, &Gain::GrantedOn);
    return gains;
}

bool IsRecorded(const Player& player, const std::string& name) {
    return std::ranges::find(player.trusted_gains(), name, &TrustedGain::id) != player.trusted_gains().end();
}

/// Whether the save may have contained this gain before. A save keeps only a limited number of gains of each kind and
/// deletes the oldest.
bool WasDropped(const std::vector<Gain>& playerGains, const Gain& gain) {
    const auto oldestOfKind = std::ranges::find(playerGains, gain.Kind(), &Gain::Kind);
    return std::ranges::count(playerGains, gain.Kind(), &Gain::Kind) >= gain.MaxOfKind() &&
           gain.GrantedOn() < oldestOfKind->GrantedOn();
}

// --- Purchases made in older versions, which did not store each purchase, but only counted them by product.

bool IsPurchase(const Gain& gain) { return gain.command.has_apply_trusted_purchase_command(); }

int CountUnrecorded(const Player& player, const std::vector<Gain>& gains, const std::string& counter, int productEtid) {
    const auto isOfProduct = [productEtid](const Gain& gain) {
        return IsPurchase(gain) && gain.command.apply_trusted_purchase_command().entity_template_id() == productEtid;
    };
    const auto bought = player.counters().find(counter);
    return (bought == player.counters().end() ? 0 : bought->second) - int(std::ranges::count_if(gains, isOfProduct));
}

void AddUnrecorded(const LivePlayer& player, const std::vector<Gain>& playerGains, const Player& other,
                   const std::vector<Gain>& otherGains, std::vector<PlayerCommand>& missing) {
    // Does nothing if one of the lists is full. Such a list may lack older purchases, which would wrongly count as
    // unrecorded.
    for (const auto* gains : {&playerGains, &otherGains})
        if (std::ranges::count_if(*gains, IsPurchase) >= maxPurchases) return;
    for (const auto& [counter, count] : other.counters()) {
        const std::string_view prefix = COUNTER_PURCHASED_PREFIX;
        if (!counter.starts_with(prefix)) continue;
        const auto* product =
            player.Templates().GetEntityTemplateByNameThisIsExpensive(std::string_view(counter).substr(prefix.size()));
        if (!product) continue;
        ApplyTrustedPurchaseCommand purchase;
        purchase.set_entity_template_id(product->entity_template_id());
        const int ownCount = CountUnrecorded(player, playerGains, counter, product->entity_template_id());
        for (int i = CountUnrecorded(other, otherGains, counter, product->entity_template_id()); i > ownCount; --i)
            missing.push_back(Command(purchase));
    }
}

PlayerCommand CommandOf(const TrustedGain& gain) {
    PlayerCommand command;
    return command.ParseFromString(gain.command()) ? command : PlayerCommand();
}

bool IsPrizeOfEvent(const TrustedGain& gain) { return CommandOf(gain).has_claim_event_reward_command(); }

// --- The header of the stored command contains the metadata of a gain. `created_on` is the time of the gain.
// `session_id` is the account to which a guest has transferred it; empty if it was not transferred. `command_id` is set
// only if the player has not been notified yet.

void SetRecipient(PlayerCommand& command, std::int64_t account) {
    command.mutable_header()->set_session_id(std::to_string(account));
}

void MarkUnnotified(PlayerCommand& command) { command.mutable_header()->set_command_id("untold"); }

// --- Gains of guests. Each gain can be transferred to one account only.

/// Id of an entry that is not a gain. It marks a guest's save whose purchase counters have already been transferred to
/// an account.
constexpr const char* countedPurchases = "counted purchases";

bool CanTransferTo(std::int64_t account, const TrustedGain& gain) {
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
    TrimGains(player);
}

bool HasBeenNotified(const PlayerCommand& command) { return command.header().command_id().empty(); }
std::int64_t RecipientOf(const PlayerCommand& command) {
    return client::ParseNumber<std::int64_t>(command.header().session_id()).value_or(0);
}

void TrimGains(Player& player) {
    if (player.trusted_gains_size() <= maxOfOtherKinds) return;
    const std::vector<Gain> sortedGains = GainsOf(player);
    std::map<int, int> gainsOfKind;
    for (const Gain& gain : sortedGains) ++gainsOfKind[gain.Kind()];
    std::set<std::string> droppedIds;
    for (const Gain& gain : sortedGains)
        if (int& remainingOfKind = gainsOfKind[gain.Kind()]; remainingOfKind > gain.MaxOfKind())
            --remainingOfKind, droppedIds.insert(gain.name);
    auto& gains = *player.mutable_trusted_gains();
    gains.erase(std::remove_if(gains.begin(), gains.end(),
                               [&](const TrustedGain& gain) { return droppedIds.contains(gain.id()); }),
                gains.end());
}

bool HasGained(const Player& player, const PlayerCommand& command) {
    const std::string name = NameOf(command);
    return !name.empty() && IsRecorded(player, name);
}

std::vector<PlayerCommand> FindMissingGains(const LivePlayer& player, const Player& other) {
    const std::vector<Gain> playerGains = GainsOf(player), otherGains = GainsOf(other);
    std::vector<PlayerCommand> missing;
    for (const Gain& gain : otherGains)
        if (!IsRecorded(player, gain.name) && !WasDropped(playerGains, gain)) missing.push_back(gain.command);
    AddUnrecorded(player, playerGains, other, otherGains, missing);
    return missing;
}

bool HasBoughtMore(const Player& player, const Player& other) {
    return std::ranges::any_of(player.trusted_gains(), [&](const TrustedGain& gain) {
        return !IsRecorded(other, gain.id()) && CanTransferTo(other.id(), gain) &&
               CommandOf(gain).has_apply_trusted_purchase_command();
    });
}

void AddPendingGains(Player& pending, const Player& abandoned) {
    for (const TrustedGain& gain : abandoned.trusted_gains())
        if (!IsRecorded(pending, gain.id()) && CanTransferTo(abandoned.id(), gain)) *pending.add_trusted_gains() = gain;
    if (IsRecorded(abandoned, countedPurchases)) return;
    for (const auto& [counter, count] : abandoned.counters())
        if (counter.starts_with(COUNTER_PURCHASED_PREFIX)) {
            int& highestCount = (*pending.mutable_counters())[counter];
            highestCount = std::max(highestCount, count);
        }
}

Player TransferGains(Player& guest, std::int64_t account) {
    Player transferred;
    transferred.set_id(account);
    if (!IsRecorded(guest, countedPurchases)) {
        guest.add_trusted_gains()->set_id(countedPurchases);
        *transferred.mutable_counters() = guest.counters();
    }
    for (TrustedGain& gain : *guest.mutable_trusted_gains()) {
        if (!CanTransferTo(account, gain) || IsPrizeOfEvent(gain)) continue;
        PlayerCommand command = CommandOf(gain);
        SetRecipient(command, account);
        gain.set_command(command.SerializeAsString());
        *transferred.add_trusted_gains() = gain;
    }
    return transferred;
}

void RemoveEventPrizes(Player& player) {
    auto& gains = *player.mutable_trusted_gains();
    gains.erase(std::remove_if(gains.begin(), gains.end(), &IsPrizeOfEvent), gains.end());
}

} // namespace game
