#pragma once

#include "protocol/Refusal.h"
#include "state/Commands.h"
#include "state/Grants.h"
#include "ui/Features.h"

namespace game {

/// What a code holds: lines such as "e_resource_coin,50". None where a line is no known resource or no amount from 1
/// on.
std::optional<GrantList> ReadPromotionContents(const LivePlayer& player, std::string_view contents);

/// Gives what a code holds, once for each player.
PlayerCommand CreateApplyTrustedPromotionCodeCommand(std::string code, const GrantList& grants);
void AddPromotionCodeCommands(CommandTable& commands);

} // namespace game

namespace client {

/// What the service says of a code. Payload and signature go back to it as they are.
struct CheckedPromotion {
    bool Successful = false;
    int ErrorCode = int(game::Refusal::NoAnswer);
    std::string Contents, Payload, PayloadSignature;
};
/// The service that knows the codes. Its client fills these in; until then nobody is asked for one.
struct PromotionService {
    static inline platform::Task<CheckedPromotion> (*Check)(std::string code) = nullptr;
    static inline platform::Task<void> (*Claim)(CheckedPromotion checked) = nullptr;
};

struct PromotionOffer {
    bool Successful = false;
    int ErrorCode = 0;
    std::vector<game::Grant> ResourceGrants;
};
/// Checks a code, gives what it holds, then tells the service. A lost claim costs the maker a use of the code, never
/// the player his reward.
platform::Task<PromotionOffer> ApplyPromotionCode(std::string code);

void RegisterPromotionCodes(Features& features);

} // namespace client
