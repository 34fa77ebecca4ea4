/*
 * Logs one line when the component starts, with the frame, screen, layout, node path and shown
 * text. Without a screen history or a Graphic on the node, that field is empty.
 */
#include "app/localization/UILocalizerMetadata.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/text/Format.h"
#include "engine/ui/Graphic.h"
#include "runtime/scenes/NodePaths.h"

namespace Orvex::Localization {

void UILocalizerMetadata::OnStart() {
    const auto* history = Scope().Find<ScreenHistoryManager>();
    const auto* text = Host().Get<Graphic>();
    Log::Warning(Format("[DATA] {0} {1}\t{2}\t{3}\t{4}", Loop().clock.frame,
                        history ? history->CurrentScreenId() : "", AssetPath, GetPath(Host()),
                        text ? text->Text() : ""));
}

}  // namespace Orvex::Localization
