#pragma once
#include "engine/data/date_time.h"
#include "engine/data/text.h"
#include <functional>
#include <string>

/// The game's typed key store, as the engine sees it.
class KeyStore {
public:
    virtual ~KeyStore() = default;
    virtual bool hasKey(const std::string& key) const = 0;
    virtual int getInt(const std::string& key, int initial) = 0;
    virtual double getDouble(const std::string& key, double initial) = 0;
    virtual std::string getString(const std::string& key, const std::string& initial) = 0;
    virtual void setInt(const std::string& key, int) = 0;
    virtual void setDouble(const std::string& key, double) = 0;
    virtual void setString(const std::string& key, const std::string&) = 0;
};
KeyStore& keyStore();
void useKeyStore(KeyStore&);

/// What a stored property may do beyond reading and writing its key. Name only what applies.
template<class T> struct SavedRules {
    T initial{};                             ///< read while the key is missing
    std::function<T()> fallback;             ///< the same, worked out at each read
    std::function<T()> firstRead;            ///< the same, and stored by that read
    T* cache = nullptr;                      ///< the same: the value last read or written
    std::function<T(T)> beforeWrite;         ///< gives what is stored in place of the value: a limit, say
    std::function<std::string()> keyEnding;  ///< appended to the key at each access
};

/// A property kept in the key store: reads and writes go there at once. T is bool, int, float, double,
/// std::string or DateTime.
///     Saved<int> State{"CarSaleStateKey"};      if (State == 1) State = 0;
/// A record whose key holds its id makes one when asked:
///     Saved<int> State() const { return Saved<int>(formatText("TaskStateKey_{0}", Id)); }      task.State() = 1;
/// A bool is stored as 1 or 0. A date whose stored text does not read is the smallest date.
template<class T> class Saved {
public:
    explicit Saved(std::string key, T initial = {});
    /// The initial value is worked out, and stored, when a read finds no key.
    Saved(std::string key, std::function<T()> firstRead);
    static Saved with(std::string key, SavedRules<T> rules) { return Saved(std::move(rules), std::move(key)); }
    Saved(const Saved&) = delete;

    T get() const;
    void set(const T& value) const;
    bool isStored() const;

    operator T() const { return get(); }
    T operator=(T value) const {
        set(value);
        return value;
    }
    /// An int stops at the ends of its range: a save may hold any number.
    template<class More> T operator+=(const More& more) const {
        if constexpr (std::is_same_v<T, int>) return *this = truncateToInt(double(get()) + double(more));
        else return *this = T(get() + more);
    }
    template<class Less> T operator-=(const Less& less) const {
        if constexpr (std::is_same_v<T, int>) return *this += -double(less);
        else return *this = T(get() - less);
    }

private:
    Saved(SavedRules<T> rules, std::string key);
    std::string currentKey() const;

    std::string key;
    SavedRules<T> rules;
};
extern template class Saved<bool>;
extern template class Saved<int>;
extern template class Saved<float>;
extern template class Saved<double>;
extern template class Saved<std::string>;
extern template class Saved<DateTime>;

// Numbers compare through the conversion; texts and dates need to be told.
inline bool operator==(const Saved<std::string>& saved, std::string_view text) { return saved.get() == text; }
inline bool operator==(const Saved<DateTime>& saved, DateTime time) { return saved.get() == time; }
inline auto operator<=>(const Saved<DateTime>& saved, DateTime time) { return saved.get() <=> time; }
