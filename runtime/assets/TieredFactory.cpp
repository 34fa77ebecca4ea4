#include "runtime/assets/TieredFactory.h"

#include "engine/core/Log.h"

namespace Orvex {

Task<bool> TieredFactoryBase::LoadAssetAsync() {
    if (_template == Template::None) {
        _template = Template::Loading;
        Fire(BlockScreenSignal(true, *this));
        co_await NextFrame();
        _template = Template::Failed;
        Log::Guard("a template", [&] {
            const auto& quality = Scope().GetOrAdd<RenderQualityService>();
            _reference.path = quality.GetAssetReference(_settings.tieredAssets);
            if (!_reference.path.empty()) FindContent(Scope().Get<Files>(), _reference.path);
            _template = Template::Loaded;
        });
        Fire(BlockScreenSignal(false, *this));
    }
    while (_template == Template::Loading) co_await NextFrame();
    co_return _template == Template::Loaded;
}

Node& TieredFactoryBase::DefaultParent() {
    if (!_defaultParent) _defaultParent = Scope().Get<Node>();
    return *_defaultParent;
}

std::unique_ptr<Container> TieredFactoryBase::MakeScope() {
    auto scope = std::make_unique<Container>(Loop(), &Scope());
    scope->Single<ContentReference>(_reference);
    if (_settings.installer) _settings.installer(*scope);
    return scope;
}

struct TieredFactoryBase::Instance final : Owned {
    explicit Instance(TieredFactoryBase& factory) : factory(factory) {}
    void OnOwnerEnded() override {
        if (factory && --factory->_instanceCount == 0 && factory->_settings.trackInstances) {
            factory->_template = Template::None;
            Log::Info(TypeName(typeid(*factory)) + " lets go of its template with the last instance");
        }
        delete this;
    }
    Ref<TieredFactoryBase> factory;
};

void TieredFactoryBase::Count(Node& instance) {
    ++_instanceCount;
    (new Instance(*this))->BelongTo(instance);
}

}  // namespace Orvex
