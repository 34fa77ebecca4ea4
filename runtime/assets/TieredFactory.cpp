/*
 * Loads one content file for all instances and gives each a scope that refers to it.
 * LoadAssetAsync has to succeed before MakeScope, and Count ties each instance's end back to the
 * factory.
 */
#include "runtime/assets/TieredFactory.h"

#include "engine/core/Log.h"

namespace Orvex {

Task<bool> TieredFactoryBase::LoadAssetAsync() {
    // Only the first caller loads; others wait in the loop below. Failed isn't None, so a failure
    // is not tried again.
    if (_template == Template::None) {
        _template = Template::Loading;
        Fire(BlockScreenSignal(true, *this));
        co_await NextFrame();
        try {
            const auto& quality = Scope().GetOrAdd<RenderQualityService>();
            const ContentSource source(Scope());
            _reference.path = quality.GetAssetReference(_settings.tieredAssets);
            _reference.file = co_await source.Find(_reference.path);
            _template = Template::Loaded;
        } catch (...) {
            _template = Template::Failed;
            Log::CaughtFailure("a template");
        }
        Fire(BlockScreenSignal(false, *this));
    }
    while (_template == Template::Loading) co_await NextFrame();
    co_return _template == Template::Loaded;
}

Node& TieredFactoryBase::DefaultParent() {
    if (!_defaultParent) _defaultParent = Scope().Get<Node>();
    return *_defaultParent;
}

std::unique_ptr<Container> TieredFactoryBase::MakeScope(const std::type_info& made) {
    if (_template != Template::Loaded)
        throw std::runtime_error("The AssetRequest for " + ShortTypeName(made) + " was not loaded.");
    // The reference goes in first, then the installer's bindings; TieredFactory adds the arguments
    // afterwards.
    auto scope = std::make_unique<Container>(Loop(), &Scope());
    scope->Single<ContentReference>(_reference);
    if (_settings.installer) _settings.installer(*scope);
    return scope;
}

struct TieredFactoryBase::Instance final : Owned {
    explicit Instance(TieredFactoryBase& factory) : factory(factory) {}
    void OnOwnerEnded() override {
        // The factory may end before its instances, which leaves this Ref empty. The count drops
        // whether or not instances are tracked; back at None, the next LoadAssetAsync loads again.
        if (factory && --factory->_instanceCount == 0 && factory->_settings.trackInstances) {
            factory->_template = Template::None;
            factory->_reference.file = {};
            Log::Info(TypeName(typeid(*factory)) + " lets go of its template with the last instance");
        }
        delete this;
    }
    Ref<TieredFactoryBase> factory;
};

void TieredFactoryBase::Count(Node& instance) {
    // Nobody keeps the pointer: the Instance deletes itself when its owner ends.
    ++_instanceCount;
    (new Instance(*this))->BelongTo(instance);
}

}  // namespace Orvex
