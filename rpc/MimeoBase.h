#pragma once

#include "engine/core/Component.h"
#include "rpc/RpcSignals.h"
#include "runtime/log/LoggerUtil.h"

namespace Orvex {

// For components and services that go to work once the plugin is there and the player signed in.
template <class Base>
class MimeoBase : public Base {
protected:
    MimeoBase() {
        this->template On<MimeoSetupSignal>([this] { OnPluginSetup(); });
        this->template On<MimeoAuthReadySignal>([this] {
            AuthReady = true;
            OnPluginAuthReady();
        });
        this->template On<MimeoAuthFailedSignal>([this] { OnPluginAuthFailed(); });
    }

    virtual void OnPluginSetup() {}
    virtual void OnPluginAuthReady() {}
    virtual void OnPluginAuthFailed() {}
    // In every frame once the player is signed in.
    virtual void OnUpdateWithAuthReady() { Base::OnUpdate(); }

    // While the session is looked into, work rests.
    void StartAuthValidation() {
        AuthReady = false;
        this->Fire(MimeoAuthValidationStartedSignal{});
    }
    void FinishAuthValidation(bool result, std::string error) {
        AuthReady = result;
        this->Fire(MimeoAuthValidationFinishedSignal{result, std::move(error)});
    }

    void Log(std::string_view message) { CorvaneLabs::Orvex::LoggerUtil::Log(message); }

    void OnUpdate() override {
        if (AuthReady) OnUpdateWithAuthReady();
    }

    bool AuthReady = false;
};

using MimeoComponentBase = MimeoBase<Component>;
using MimeoServiceBase = MimeoBase<Service>;

}  // namespace Orvex
