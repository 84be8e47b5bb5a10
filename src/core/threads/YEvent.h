#pragma once

#include "core/YObject.h"
#include "core/containers/YArray.h"
#include "core/text/YString.h"
#include "core/threads/YEventLock.h"
#include "core/threads/YEventProcessor.h"

#include <algorithm>
#include <climits>
#include <memory>
#include <vector>

// How objects tell each other that something happened. The one that tells has a public event for it:
//
//     class YButton : public YEventTarget {
//     public:
//         YEvent<YOnClickParams> OnClick;
//     };
//     OnClick.Fire({this, x, y}); // the handlers run now
//     OnClick.Post({this, x, y}); // they run later, on the GUI thread
//
// The one that listens derives from YEventTarget and connects a member function, which may leave out the
// parameter when it needs nothing from it:
//
//     button.OnClick.AddHandler<&YWindow::OnOkClick>(this);
//
//     void YWindow::OnOkClick(YOnClickParams& click);
//     void YWindow::OnOkClick();
//
// A plain function takes the listener first: void OnOkClick(YWindow* window, YOnClickParams& click).
//
// Either side may be destroyed first, that ends the connection; a handler may destroy its own event.
// Any thread may post. All the rest belongs to the GUI thread.

class YEventBase;

// An object that events can call.
class YEventTarget : public YObject {
public:
    YEventTarget() = default;
    YEventTarget(const YEventTarget&) = delete;
    YEventTarget& operator=(const YEventTarget&) = delete;
    ~YEventTarget() override;

private:
    template <typename P, typename Condition> friend class YEvent;

    void AddEvent(YEventBase* event);
    void RemoveEvent(YEventBase* event);

    YArray<YEventBase*> connectedEvents; // each once, and with at least one handler of this object
};

// What the queue knows of an event. It is a target too, since one event can pass on another.
class YEventBase : public YEventTarget {
public:
    virtual void Process() = 0; // runs the handlers for the oldest posted record
    virtual void CancelQueued() = 0; // forgets what was posted
    virtual void Disconnect(YEventTarget* target) = 0; // removes all handlers of the target
};

// ---- What handlers are told. `processor` is set while a posted record runs.

struct YOnNotifyParams {
    YObject* sender = nullptr;
    YEventProcessor* processor = nullptr;
};

struct YOnThreadNotifyParams {
    YObject* sender = nullptr; // the thread
    YEventProcessor* processor = nullptr;
};

struct YOnClickParams {
    YObject* sender = nullptr;
    int32_t x = 0, y = 0; // in the sender's coordinates
    YEventProcessor* processor = nullptr;
};

template <typename T> struct YOnItemParams {
    YObject* sender = nullptr;
    T item = {};
    YEventProcessor* processor = nullptr;
};

struct YOnStringParams {
    YObject* sender = nullptr;
    YString text;
    YEventProcessor* processor = nullptr;
};

// ---- Handlers

// A function and the object it is called on, for those who hand a handler on to somebody else's event.
template <typename P> struct YHandler {
    YEventTarget* target;
    void (*call)(YEventTarget* target, P& params);

    template <auto function, typename Target> static YHandler To(Target* target)
    {
        return {target, [](YEventTarget* object, P& params) {
                    Target* target = static_cast<Target*>(object);
                    if constexpr (requires { (target->*function)(params); }) {
                        (target->*function)(params);
                    } else if constexpr (requires { (target->*function)(); }) {
                        (target->*function)();
                    } else {
                        function(target, params);
                    }
                }};
    }
};

// The condition of handlers that hear of everything. Another one can keep data with each handler, choose by
// them what the handler hears of, and fill in its parameters.
struct YHandlerNoAdditionals {
    template <typename P> bool Accepts(P&) const { return true; }
};

template <typename P, typename Condition> class YHandlerList {
public:
    void Add(const YHandler<P>& handler, const Condition& condition)
    {
        if (!life) {
            life = std::make_shared<bool>();
        }
        records.Add({handler, condition});
    }

    // Whether there were any.
    bool Remove(const YEventTarget* target)
    {
        const int32_t oldCount = records.GetCount();
        for (int32_t i = oldCount; i-- > 0;) {
            if (records[i].handler.target == target) {
                records.RemoveAt(i);
            }
        }
        return records.GetCount() < oldCount;
    }

    bool AnyAccepts(P& params) const
    {
        return std::any_of(records.begin(), records.end(),
            [&](const Record& record) { return record.condition.Accepts(params); });
    }

    // Handlers may connect and disconnect others while they run, or destroy the list, so each step looks
    // anew.
    void Call(P& params, int32_t atMost) const
    {
        const std::weak_ptr<void> list = life;
        for (int32_t i = 0; !list.expired() && i < std::min(atMost, records.GetCount()); ++i) {
            const Record record = records[i];
            if (record.condition.Accepts(params)) {
                record.handler.call(record.handler.target, params);
            }
        }
    }

    int32_t GetCount() const { return records.GetCount(); }
    YEventTarget* GetTarget(int32_t index) const { return records[index].handler.target; }

private:
    struct Record {
        YHandler<P> handler;
        [[no_unique_address]] Condition condition;
    };

    YArray<Record> records;
    std::shared_ptr<void> life; // ends with the list
};

// ---- Events

template <typename P, typename Condition = YHandlerNoAdditionals> class YEvent : public YEventBase {
public:
    ~YEvent() override
    {
        const YEventLockGuard guard;
        if (processor) {
            processor->RemoveEvent(this);
        }
        for (int32_t i = 0; i < handlers.GetCount(); ++i) {
            handlers.GetTarget(i)->RemoveEvent(this);
        }
    }

    // Handlers run in the order in which they were connected; one connected twice runs twice.
    template <auto function, typename Target> void AddHandler(Target* target, const Condition& condition = {})
    {
        AddHandler(YHandler<P>::template To<function>(target), condition);
    }

    void AddHandler(const YHandler<P>& handler, const Condition& condition = {})
    {
        const YEventLockGuard guard;
        handlers.Add(handler, condition);
        handler.target->AddEvent(this);
    }

    // Fires or posts the other event whenever this one is.
    void PassOnTo(YEvent& other) { AddHandler<&YEvent::Fire>(&other); }

    void Disconnect(YEventTarget* target) override
    {
        const YEventLockGuard guard;
        if (handlers.Remove(target)) {
            target->RemoveEvent(this);
        }
    }

    // Whether a handler would hear of it.
    bool IsHeard(P params) const { return handlers.AnyAccepts(params); }

    // All handlers see the same record, with what those before them changed in it. One that comes from the
    // queue is posted there again.
    void Fire(P params)
    {
        if (params.processor) {
            Post(params, *params.processor);
        } else {
            handlers.Call(params, INT_MAX);
        }
    }

    // False when nobody listens. A poster on another thread also tells the window system that work is
    // waiting.
    bool Post(P params, YEventProcessor& target = GlobalEventProcessor)
    {
        const YEventLockGuard guard;
        params.processor = &target;
        if (!handlers.AnyAccepts(params)) {
            return false;
        }
        processor = &target;
        queue.push_back(std::move(params));
        target.QueueEvent(this);
        return true;
    }

    void Process() override
    {
        P params = TakeOldest();
        handlers.Call(params, handlers.GetCount());
    }

    void CancelQueued() override
    {
        const YEventLockGuard guard;
        if (!queue.empty()) {
            processor->RemoveEvent(this);
            queue.clear();
        }
    }

    // Forgets the posted records that are no longer true, such as those of a deleted item.
    template <typename Predicate> void CancelQueuedIf(const Predicate& isStale)
    {
        const YEventLockGuard guard;
        for (auto i = static_cast<int32_t>(queue.size()); i-- > 0;) {
            if (isStale(queue[i])) {
                queue.erase(queue.begin() + i);
                processor->RemoveEntry(this, i);
            }
        }
    }

private:
    P TakeOldest()
    {
        const YEventLockGuard guard;
        if (queue.empty()) {
            ThrowIndexOutOfRange();
        }
        P oldest = std::move(queue[0]);
        queue.erase(queue.begin());
        return oldest;
    }

    YEventProcessor* processor = nullptr; // where it was posted last
    YHandlerList<P, Condition> handlers;
    std::vector<P> queue; // keeps its room, since the sound thread posts too
};

// An event without a queue, whose targets don't know of it: each must outlive it or be disconnected.
template <typename P, typename Condition = YHandlerNoAdditionals> class YCallback : public YObject {
public:
    YCallback() = default;
    YCallback(const YCallback&) = delete;
    YCallback& operator=(const YCallback&) = delete;

    template <auto function, typename Target> void AddHandler(Target* target, const Condition& condition = {})
    {
        const YEventLockGuard guard;
        handlers.Add(YHandler<P>::template To<function>(target), condition);
    }

    virtual void Disconnect(YEventTarget* target)
    {
        const YEventLockGuard guard;
        handlers.Remove(target);
    }

    void Fire(P params) const { handlers.Call(params, INT_MAX); }

private:
    YHandlerList<P, Condition> handlers;
};
