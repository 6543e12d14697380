#include "economy/limited_offers/LimitedOffers.h"

#include "app/util/Lists.h"
#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/PuzzleDates.h"
#include "state/Requirements.h"
#include "state/StarterBundle.h"

namespace game {

namespace {

const LTOState* FindState(const Player& player, int ltoEtid) {
    const auto found = player.lto_state().find(ltoEtid);
    return found == player.lto_state().end() ? nullptr : &found->second;
}

bool IsGroupLtoActive(const LivePlayer& player, const std::string& group) {
    return !group.empty() && std::ranges::any_of(GetAllLtos(player), [&](const auto* record) {
        return record->components().lto().group_id() == group &&
               IsLtoActive(player.record, record->entity_template_id());
    });
}

/// The period in which an offer may start; a missing date means no limit on that side.
struct DateWindow {
    std::optional<Date> start, end;
    bool IsOpen() const { return (!start || IsPast(*start)) && (!end || !IsPast(*end)); }
};

DateWindow FindDateWindow(const LimitedTimeOfferComponent& offer) {
    DateWindow window;
    if (offer.has_start_calendar_date()) window.start = offer.start_calendar_date();
    if (offer.has_end_calendar_date()) window.end = offer.end_calendar_date();
    const bool spansNewYear = window.start && window.end && !window.start->year() && !window.end->year() &&
                              window.end->month() && window.start->month() > window.end->month();
    for (auto* date : {&window.start, &window.end})
        if (*date) ConvertZerosToNow(**date, true, true, true);
    if (spansNewYear) {
        const int year = window.end->year();
        if (IsPast(*window.end))
            window.end->set_year(year + 1); // the window ends next year
        else
            window.start->set_year(year - 1);
    }
    return window;
}

/// Returns the next time that is `offsetSeconds` after midnight on the given weekday. `name` is an English weekday,
/// such as "Monday", or a digit from "0" for Sunday to "6". Returns none for any other name.
std::optional<Time> NextWeekday(const std::string& name, int offsetSeconds, Time now) {
    constexpr const char* names[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    auto found = std::ranges::find(names, name);
    if (found == std::end(names) && name.size() == 1 && name[0] >= '0' && name[0] <= '6')
        found = names + (name[0] - '0');
    if (found == std::end(names)) return {};
    const std::chrono::seconds offset(offsetSeconds);
    return platform::GetNextInstanceOfDayOfWeek(now - offset, std::chrono::weekday(unsigned(found - names))) + offset;
}

const LimitedTimeOfferComponent* FindOffer(const LivePlayer& player, int ltoEtid, std::string& problem) {
    if (!player.Templates().GetEntityTemplateById(ltoEtid))
        problem = fmt::format("Couldn't find an LTO by id {}", ltoEtid);
    else if (const auto* offer = FindComponent<LimitedTimeOfferComponent>(player, ltoEtid))
        return offer;
    else
        problem = "Provided entity template wasn't an LTO";
    return nullptr;
}

/// Returns the products that the player has not bought yet, in the offer's order. If the offer has no list of products,
/// returns its only product, even if the player has bought it.
std::vector<int> RemainingProducts(const LimitedTimeOfferComponent& offer, const LTOState& state) {
    if (offer.lto_items().empty()) return {offer.iap_entity_template_id()};
    std::vector<int> remaining;
    for (const LTOItem& item : offer.lto_items())
        if (!client::Contains(state.purchased_etids(), item.iap_entity_template_id()))
            remaining.push_back(item.iap_entity_template_id());
    return remaining;
}

/// Returns the products that are on sale only for a limited time, or only once.
std::vector<int> GetSpecialProducts(const LivePlayer& player, Time now) {
    std::vector<int> products;
    const int starterBundle = GetStarterBundleIapEtid(player);
    if (starterBundle != KnownETs::IapBuildYourBundle && !HasPurchasedStarterBundle(player.record) &&
        CheckFeature(player, KnownETs::FeatureStarterBundle, now))
        products.push_back(starterBundle);
    for (const auto* record : GetActiveLtos(player)) {
        const int etid = record->entity_template_id();
        if (HasLtoExpired(player, etid, now)) continue;
        const auto remaining = RemainingProducts(record->components().lto(), player.record.lto_state().at(etid));
        products.insert(products.end(), remaining.begin(), remaining.end());
    }
    return products;
}

/// Whether `more` gives at least everything that `less` gives, apart from grants with requirements. False if `less` is
/// empty.
bool IsContained(const GrantList& less, const GrantList& more) {
    const auto isIncluded = [&](const Grant& grant) {
        return !grant.requirements().empty() || std::ranges::any_of(more, [&](const Grant& candidate) {
            return candidate.grant_type() == grant.grant_type() &&
                   candidate.grant_subject_id() == grant.grant_subject_id() &&
                   candidate.grant_subject() == grant.grant_subject() &&
                   candidate.grant_amount() >= grant.grant_amount();
        });
    };
    return !less.empty() && std::ranges::all_of(less, isIncluded);
}

LTOState& StateOf(Player& player, int ltoEtid) {
    LTOState& state = (*player.mutable_lto_state())[ltoEtid];
    state.set_entity_template_id(ltoEtid);
    return state;
}

} // namespace

std::vector<const EntityTemplate*> GetAllLtos(const LivePlayer& player) {
    auto offers = player.Templates().GetEntityTemplatesByTag(LTO, false);
    std::erase_if(offers, [](const auto* record) { return !record->components().has_lto(); });
    std::ranges::stable_sort(offers, {},
                             [](const auto* record) { return record->components().lto().display_priority(); });
    return offers;
}

bool IsLtoActive(const Player& player, int ltoEtid) {
    const LTOState* state = FindState(player, ltoEtid);
    return state && !state->marked_finished();
}

bool HasLtoExpired(const LivePlayer& player, int ltoEtid, Time now) {
    const LTOState* state = FindState(player.record, ltoEtid);
    const auto* offer = FindComponent<LimitedTimeOfferComponent>(player, ltoEtid);
    const auto maxEnd = offer ? EndOfLtoRun(*offer, now) : std::nullopt;
    return !state || IsOver(ToTime(state->expires_on()), maxEnd.value_or(now) - now + std::chrono::seconds(1), now);
}

bool CanStartLto(const LivePlayer& player, int ltoEtid, Time now) {
    const auto* offer = FindComponent<LimitedTimeOfferComponent>(player, ltoEtid);
    if (!offer || !EndOfLtoRun(*offer, now)) return false;
    if (!CheckVisibleAndUnlocked(RequirementsOf(*offer), player, now)) return false;
    if (IsLtoActive(player.record, ltoEtid) || IsGroupLtoActive(player, offer->group_id())) return false;
    if (!FindDateWindow(*offer).IsOpen()) return false;

    const LTOState* lastRun = FindState(player.record, ltoEtid);
    if (!lastRun) return true;
    if (!offer->can_recur() || (!offer->can_recur_success() && lastRun->completion_count() > 0)) return false;
    const bool countsFromPurchase =
        offer->recur_from_last_purchase() && lastRun->current_is_completed() && !offer->can_purchase_multiple_times();
    const Time cooldownStart = ToTime(countsFromPurchase ? lastRun->last_completed_on() : lastRun->expires_on());
    const std::chrono::seconds interval(offer->recur_frequency_seconds());
    return IsOver(cooldownStart + interval, *EndOfLtoRun(*offer, now) - now + interval + std::chrono::seconds(1), now);
}

bool CanAutoStartLto(const LivePlayer& player, int ltoEtid, Time now) {
    const auto* offer = FindComponent<LimitedTimeOfferComponent>(player, ltoEtid);
    if (!offer || !offer->auto_start()) return false;
    if (offer->auto_start_once() && FindState(player.record, ltoEtid)) return false;
    return CanStartLto(player, ltoEtid, now);
}

std::optional<Time> EndOfLtoRun(const LimitedTimeOfferComponent& offer, Time now) {
    const int offset = offer.end_time_day_of_week_offset_seconds();
    if (const auto end = NextWeekday(offer.end_time_day_of_week(), offset, now)) return end;
    if (const auto window = FindDateWindow(offer); window.end) {
        const Time end = ToDateTime(*window.end);
        return window.end->type() == DateType_Utc ? end : FromLocalTime(end);
    }
    if (offer.duration_seconds() > 0) return now + std::chrono::seconds(offer.duration_seconds());
    return {};
}

std::vector<const EntityTemplate*> GetActiveLtos(const LivePlayer& player) {
    auto offers = GetAllLtos(player);
    std::erase_if(offers,
                  [&](const auto* record) { return !IsLtoActive(player.record, record->entity_template_id()); });
    return offers;
}

int GetLtoProduct(const LimitedTimeOfferComponent& offer, const LTOState& state) {
    const auto remaining = RemainingProducts(offer, state);
    return remaining.empty() ? 0 : remaining.back();
}

int FindLtoSelling(const LivePlayer& player, int productEtid) {
    for (const auto* record : GetActiveLtos(player)) {
        const int etid = record->entity_template_id();
        const auto remaining = RemainingProducts(record->components().lto(), player.record.lto_state().at(etid));
        if (client::Contains(remaining, productEtid)) return etid;
    }
    return 0;
}

int FindBestDeal(const LivePlayer& player, int productEtid, Time now) {
    const auto* product = FindComponent<IAPComponent>(player, productEtid);
    if (!product) return productEtid;
    int best = productEtid, bestPrice = product->msrp_pennies() + 1;
    for (const int etid : GetSpecialProducts(player, now)) {
        const auto* offered = FindComponent<IAPComponent>(player, etid);
        if (!offered || offered->msrp_pennies() >= bestPrice || !IsContained(product->grants(), offered->grants()))
            continue;
        best = etid;
        bestPrice = offered->msrp_pennies();
    }
    return best;
}

bool GivesAsMuch(const LivePlayer& player, int productEtid, int otherEtid) {
    const auto *product = FindComponent<IAPComponent>(player, productEtid),
               *other = FindComponent<IAPComponent>(player, otherEtid);
    return product && other && IsContained(other->grants(), product->grants());
}

PlayerCommand CreateStartLTOCommand(int ltoEtid) {
    StartLTOCommand payload;
    payload.set_lto_entity_template_id(ltoEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const StartLTOCommand& command, CommandScope& scope) {
    const int etid = command.lto_entity_template_id();
    std::string problem;
    const auto* offer = FindOffer(scope.player, etid, problem);
    if (!offer) return ErrorResult(problem);
    const auto end = EndOfLtoRun(*offer, scope.now);
    if (!end) return ErrorResult("cannot start LTO with no configured end time");
    if (!CanStartLto(scope.player, etid, scope.now)) return ErrorResult("Could not start LTO");

    std::string counterName = scope.player.Templates().GetEntityTemplateName(etid);
    for (std::size_t at; (at = counterName.find("e_")) != std::string::npos;) counterName.erase(at, 2);
    IncrementCounter(scope.player, counterName + "_offered");
    LTOState& state = StateOf(scope.player.record, etid);
    state.set_current_is_completed(false);
    state.set_marked_finished(false);
    state.clear_purchased_etids();
    *state.mutable_expires_on() = ToTimestamp(*end);
    scope.player.Raise(StartLTOModelEvent());
    return OkResult();
}

PlayerCommand CreateMarkLTOCompleteCommand(int ltoEtid, bool didPurchase) {
    MarkLTOCompleteCommand payload;
    payload.set_lto_entity_template_id(ltoEtid);
    payload.set_did_purchase(didPurchase);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const MarkLTOCompleteCommand& command, CommandScope& scope) {
    const int etid = command.lto_entity_template_id();
    logger.Info("Marking LTO {} Complete!", etid);
    std::string problem;
    const auto* offer = FindOffer(scope.player, etid, problem);
    if (!offer) return ErrorResult(problem);
    LTOState& state = StateOf(scope.player.record, etid);
    if (command.did_purchase()) {
        state.set_completion_count(state.completion_count() + 1);
        *state.mutable_last_completed_on() = ToTimestamp(scope.now);
        state.set_current_is_completed(true);
    }
    if (!command.did_purchase() || !offer->can_purchase_multiple_times()) state.set_marked_finished(true);
    scope.player.Raise(MarkLTOCompleteModelEvent());
    return OkResult();
}

PlayerCommand CreateMarkLTOEtidPurchasedCommand(int ltoEtid, int productEtid) {
    MarkLTOEtidPurchasedCommand payload;
    payload.set_lto_entity_template_id(ltoEtid);
    payload.set_purchased_entity_template_id(productEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const MarkLTOEtidPurchasedCommand& command, CommandScope& scope) {
    const int etid = command.lto_entity_template_id(), product = command.purchased_entity_template_id();
    logger.Info("Marking LTO {} Purchase Complete of {}!", etid, product);
    std::string problem;
    if (!FindOffer(scope.player, etid, problem)) return ErrorResult(problem);
    auto& bought = *StateOf(scope.player.record, etid).mutable_purchased_etids();
    if (!client::Contains(bought, product)) bought.Add(product);
    return OkResult();
}

void AddLimitedOfferCommands(CommandTable& commands) {
    commands.Add<StartLTOCommand>();
    MarkAutomatic<StartLTOCommand>();
    commands.Add<MarkLTOCompleteCommand>();
    commands.Add<MarkLTOEtidPurchasedCommand>();
}

} // namespace game
