/*
 * Keeps named values of an object alike on several devices, with one sender for each value.
 * SetValue on the sender's side stores the value, clears the list of peers who have it and tells
 * the handlers. The next ticks of the master then write it to each receiver that is due, and on
 * the other side it goes by its name to ReceiveData of the same field. Both sides must therefore
 * create fields with equal names, types and codecs.
 */
#pragma once

#include "sightframe/networking/NetworkMaster.h"

namespace Sightframe {

class IAuthorityReplicator;

// Who sends a value, to whom and how. Each is asked anew whenever it counts.
struct ReplicatedMemberDescriptor {
    std::string Name;
    // Empty while nobody may send; then SetValue raises a failure and arriving values are refused.
    std::function<std::optional<Peer>()> Sender;
    std::function<std::vector<Peer>()> Receivers;
    // The master goes through all transports in a tick, and the field writes only in the round
    // that matches this answer.
    std::function<TransportType()> Transport;

    static ReplicatedMemberDescriptor AuthToObservers(std::string name, IAuthorityReplicator& auth,
                                                      TransportType transport);
};

// Values of one object, each under its name.
class ObjectReplicator : public INetworkChannelHandler, public Owner {
public:
    class Member;
    template <class T, class Codec>
    class ReplicatedField;

    explicit ObjectReplicator(IMultipeerNetworking& session) : _session(session) {}
    ~ObjectReplicator() override;

    // Lives as long as the replicator. Raises a failure when the name is taken.
    template <class T, class Codec = Net<T>>
    ReplicatedField<T, Codec>& CreateField(ReplicatedMemberDescriptor descriptor) {
        return CreateFieldWithDefault<T, Codec>(std::move(descriptor), std::nullopt);
    }
    // All sides begin with the same value, so it isn't sent until it changes.
    template <class T, class Codec = Net<T>>
    ReplicatedField<T, Codec>& CreateFieldWithDefault(ReplicatedMemberDescriptor descriptor,
                                                      std::optional<T> value) {
        auto field =
            std::make_unique<ReplicatedField<T, Codec>>(*_session, std::move(descriptor), std::move(value));
        // Taken before the pointer is given away; the replicator owns the field from Add on.
        auto& created = *field;
        Add(std::move(field));
        return created;
    }

    void SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) override;
    void ReceiveData(NetReader& in, const Peer& sender, ReplicationMode mode) override;
    void Forget(const Peer& peer) override;

private:
    void Add(std::unique_ptr<Member> member);

    const Ref<IMultipeerNetworking> _session;
    // Owns the fields, so references from CreateField end with it.
    InsertionMap<std::string, std::unique_ptr<Member>> _members;
};

class ObjectReplicator::Member : public Owner {
public:
    Member(IMultipeerNetworking& session, ReplicatedMemberDescriptor descriptor)
        : _descriptor(std::move(descriptor)), _session(session) {}

    const ReplicatedMemberDescriptor& Descriptor() const { return _descriptor; }
    bool IsSender() const {
        const std::optional<Peer> sender = _descriptor.Sender();
        // An unknown sender is nobody, so it must not be taken for this device.
        return sender && sender == SelfIn(_session);
    }

protected:
    friend class ObjectReplicator;
    // After a change everybody lacks the value, so each receiver is due again.
    void Changed() { _cleanPeers.clear(); }
    bool IsDue(const Peer& peer, TransportType transport) const;
    virtual void SendData(NetWriter& out, const Peer& peer, TransportType transport) = 0;
    virtual void ReceiveData(NetReader& in) = 0;

    const ReplicatedMemberDescriptor _descriptor;
    const Ref<IMultipeerNetworking> _session;
    // Filled only by reliable sends. Over an unreliable transport a peer never gets in here, so
    // the value goes to it with every tick.
    std::vector<Peer> _cleanPeers;  // who have the value
};

template <class T, class Codec>
class ObjectReplicator::ReplicatedField : public Member {
public:
    ReplicatedField(IMultipeerNetworking& session, ReplicatedMemberDescriptor descriptor,
                    std::optional<T> value)
        : Member(session, std::move(descriptor)), _value(std::move(value)), _default(_value.has_value()) {}

    // The first runs on both sides; the other two follow it, on the sending or the receiving side.
    HandlerList<ReplicatedField&> ValueChanged, ValueChangedIfSender, ValueChangedIfReceiver;

    const std::optional<T>& Value() const { return _value; }
    // Raises a failure for who isn't the sender.
    void SetValue(std::optional<T> value) {
        if (!IsSender()) throw std::logic_error("Cannot set value if not sender.");
        // Two empty values count as equal, an empty and a set one don't. Setting 5 over a default
        // of 5 ends here too, so the field still counts as default and stays unsent.
        if (value.has_value() == _value.has_value() && (!value || NetEqual(*value, *_value))) return;
        _value = std::move(value);
        _default = false;
        Changed();
        // Comes last because a handler may end the field.
        Tell(ValueChangedIfSender);
    }
    void SetIfSender(T value) {
        // Silently does nothing for others, where SetValue would raise a failure.
        if (IsSender()) SetValue(std::move(value));
    }

private:
    void SendData(NetWriter& out, const Peer& peer, TransportType transport) override {
        if (_default || !IsDue(peer, transport)) return;
        // The flag goes first and tells the reader whether a value follows; ReceiveData reads in
        // the same order.
        out.Put(_value.has_value());
        if (_value) Codec::Write(out, *_value);
        // Counted as having it once it is sent, without waiting for an answer: the transport sees
        // to the delivery.
        if (IsReliable(transport)) _cleanPeers.push_back(peer);
    }
    void ReceiveData(NetReader& in) override {
        // If reading fails, the old value stays, since it is replaced only after the new one has
        // been read. Equal values aren't filtered out, so the handlers run for each arrival.
        _value = in.Get<bool>() ? std::optional<T>(Codec::Read(in)) : std::nullopt;
        Tell(ValueChangedIfReceiver);
    }
    // A handler may end it.
    void Tell(HandlerList<ReplicatedField&>& side) {
        // Turns empty when a handler of ValueChanged ends the field, and the second list is then
        // left alone.
        const Ref<ReplicatedField> self = *this;
        ValueChanged.Run(*this);
        if (self) side.Run(*this);
    }

    std::optional<T> _value;
    // True only for a field created with a value and not yet changed by SetValue. One created
    // without a value starts with false, so its being empty is sent.
    bool _default;
};

}  // namespace Sightframe
