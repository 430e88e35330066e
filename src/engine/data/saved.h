#pragma once
#include "engine/data/date_time.h"
#include <functional>
#include <string>

/// The game's typed key store, as the engine sees it.
class KeyStore {
public:
    virtual ~KeyStore() = default;
    virtual bool hasKey(const std::string& key) const = 0;
    virtual int getInt(const std::string& key, int initial) = 0;
    virtual float getFloat(const std::string& key, float initial) = 0;
    virtual std::string getString(const std::string& key, const std::string& initial) = 0;
    virtual void setInt(const std::string& key, int) = 0;
    virtual void setFloat(const std::string& key, float) = 0;
    virtual void setString(const std::string& key, const std::string&) = 0;
};
KeyStore& keyStore();
void useKeyStore(KeyStore&);

/// A property kept in the key store: reads and writes go there at once. T is bool, int, float, std::string or DateTime.
///     Saved<int> State{"CarSaleStateKey"};      if (State == 1) State = 0;
template<class T> class Saved {
public:
    explicit Saved(std::string key, T initial = {});
    /// The initial value is worked out, and stored, when a read finds no key.
    Saved(std::string key, std::function<T()> firstRead);
    Saved(const Saved&) = delete;

    T get() const;
    void set(const T& value) const;
    operator T() const { return get(); }
    T operator=(T value) const {
        set(value);
        return value;
    }
    template<class More> T operator+=(const More& more) const { return *this = get() + more; }

private:
    std::string key;
    T initial{};
    std::function<T()> firstRead;
};
extern template class Saved<bool>;
extern template class Saved<int>;
extern template class Saved<float>;
extern template class Saved<std::string>;
extern template class Saved<DateTime>;
