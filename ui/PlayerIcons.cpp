#include "ui/PlayerIcons.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/draw/Image.h"
#include "platform/scene/Assets.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/LivePlayer.h"
#include "ui/TextureUtils.h"
#include "ui/UIManager.h"
#include "ui/UIUtils.h"
#include "ui/UntrustedText.h"

namespace client {

using platform::Node;
using platform::Ref;
using platform::Task;

namespace {

Node* CreateIcon(const std::string& path, Node& parent) {
    Node* icon = platform::Assets::Get().Create(path, &parent);
    if (icon) SetParent(*icon, parent, true);
    return icon;
}

Node* CreateNamedIcon(const std::string& folder, const std::string& name, Node& parent) {
    // `name` may come from another player, so it must not lead to a file outside the folder.
    Node* icon = IsAssetName(name) ? CreateIcon(folder + name, parent) : nullptr;
    return icon ? icon : LoadAnonIcon(parent);
}

bool IsPictureReported(std::int64_t playerId) {
    return GameState::Player && Contains(GameState::Player->record.profile_pictures_reported(), playerId);
}

int CosmeticAvatarOf(const PlayerPicture& player) {
    if (GetExperimentVariant(ExperimentNames::CosmeticAvatars) <= 0) return 0;
    if (player.IsBot && !player.CannedAvatarIcon().empty()) return BotAvatar(player.PlayerId);
    return player.CosmeticAvatarId;
}

/// Loads the picture that `AvatarUrl` names. Returns null if there is none, or if it may not be shown.
Task<Ref<Node>> TryLoadPlayerProfileIcon(PlayerPicture player, Ref<Node> parent) {
    if (player.AvatarUrl == "profile_picture") {
        if (!player.CanUseUploadedProfilePicture || !PictureService::Current) co_return nullptr;
        const std::string url = co_await PictureService::Current->GetCustomProfilePictureUrl(player.PlayerId);
        if (!parent) co_return nullptr;
        co_return co_await LoadCustomIcon(url, parent, fmt::format("profile_image_{}", player.PlayerId),
                                          std::to_string(player.ProfilePictureTimestamp));
    }
    if (player.AvatarUrl.contains("Avatar:")) co_return LoadCannedAvatarIcon(player.CannedAvatarIcon(), *parent);
    if (player.AvatarUrl.empty() || !PictureService::Current || !PictureService::Current->MayShow(player.AvatarUrl))
        co_return nullptr;
    co_return co_await LoadCustomIcon(player.AvatarUrl, parent);
}

} // namespace

std::string PlayerPicture::CannedAvatarIcon() const {
    if (!AvatarUrl.contains("Avatar:")) return {};
    const std::string_view name = std::string_view(AvatarUrl).substr(AvatarUrl.find(':') + 1);
    return std::string(Trim(name.substr(0, name.find(':'))));
}

Node& CreatePictureNode(Node& parent) {
    Node& picture = Node::Create("picture", &parent);
    picture.Stretch();
    return picture;
}

Task<Ref<Node>> LoadPlayerProfileIcon(PlayerPicture player, Ref<Node> parent, bool ignoreCosmeticAvatar) {
    if (!ignoreCosmeticAvatar)
        if (Node* cosmetic = LoadCosmeticAvatarIcon(CosmeticAvatarOf(player), *parent)) co_return cosmetic;
    if (!IsPictureReported(player.PlayerId)) {
        const Ref<Node> chosen = co_await TryLoadPlayerProfileIcon(player, parent);
        if (chosen || !parent) co_return chosen;
    }
    const auto names =
        PictureService::Current ? PictureService::Current->AvailableProfileImages() : std::vector<std::string>();
    if (names.empty()) co_return LoadAnonIcon(*parent);
    co_return LoadCannedAvatarIcon(names[std::uint64_t(player.PlayerId) % names.size()], *parent);
}

Task<Ref<Node>> LoadCustomIcon(std::string url, Ref<Node> parent, std::string cacheKey, std::string cacheId) {
    const Ref<Node> frame = CreateIcon("AvatarIcons/Avatar_Custom", *parent);
    if (!frame) co_return nullptr;
    if (url.empty()) {
        logger.Error("Failed to fetch texture, url is empty");
        co_return frame;
    }
    PictureService::LoadResult loaded;
    if (PictureService::Current)
        loaded = co_await PictureService::Current->LoadProfileImage(url, std::move(cacheKey), std::move(cacheId));
    if (!frame) co_return nullptr;
    auto* image = frame->Get<platform::Image>();
    if (!loaded.texture) {
        // Logs the URL without its query, which may contain a signature.
        logger.Error("Failed to fetch texture from {}", url.substr(0, url.find('?')));
    } else if (!image) {
        logger.Error("Failed to get an image or raw image from AvatarIcons/Avatar_Custom");
    } else {
        image->sprite = platform::Sprite(CutToCircle(*loaded.texture));
        if (ServiceLocator::UI) ServiceLocator::UI->References().Track(*image, loaded.imageKey);
    }
    co_return frame;
}

Node* LoadCannedAvatarIcon(const std::string& iconName, Node& parent) {
    return CreateNamedIcon("AvatarIcons/Avatar_", iconName, parent);
}

Node* LoadEmblem(const std::string& iconName, Node& parent) {
    return CreateNamedIcon("UI/TeamEmblems/", iconName, parent);
}

Node* LoadAnonIcon(Node& parent) { return CreateIcon("AvatarIcons/Avatar_Anon", parent); }

Node* LoadCosmeticAvatarIcon(int cosmeticEtid, Node& parent) {
    const auto* cosmetic = cosmeticEtid > 0 ? ET::Find<game::CosmeticComponent>(cosmeticEtid) : nullptr;
    return cosmetic && cosmetic->has_avatar_icon() ? CreateIcon(cosmetic->avatar_icon().path(), parent) : nullptr;
}

} // namespace client
