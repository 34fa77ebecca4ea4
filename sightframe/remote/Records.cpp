#include "sightframe/remote/Records.h"

namespace Sightframe {

void RegisterRecords() {
    static const bool once = [] {
        ForEachRecord([]<class T>(std::type_identity<T>) { GlobalSerializer::Register<T>(); });
        ForEachEnum([]<class T>(std::type_identity<T>) { GlobalSerializer::Register<T>(); });
        GlobalSerializer::Register<std::vector<ARAnchor>, std::vector<ARMap>, std::vector<ARImageAnchor>,
                                   std::vector<ARPlaneAnchor>, std::vector<ImageBuffer::SerializedPlane>>();
        return true;
    }();
    (void)once;
}

}  // namespace Sightframe
