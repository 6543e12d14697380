#include "ui/widgets/AvatarFrameWidget.h"

#include "platform/scene/Description.h"
#include "ui/Icons.h"

namespace client {

void AvatarFrameWidget::Describe(platform::Description& d) { d.Bind<&AvatarFrameWidget::avatarIcon>(); }

void AvatarFrameWidget::Set(const game::AssetRef& icon) { SetIcon(avatarIcon, icon); }

} // namespace client
