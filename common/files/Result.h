#pragma once

#include <optional>
#include <string>
#include <utility>

namespace tessarine {

/// Why something did not work, in UTF-8 words that a user can read. Converts to any failed `Status` or `Result`.
struct Failure {
    std::string reason;
};

/// The outcome of an operation that yields no value. `return {};` is success.
class [[nodiscard]] Status {
public:
    Status() = default;
    Status(Failure failure) : m_failure(std::move(failure)) {}

    [[nodiscard]] bool ok() const { return !m_failure; }
    explicit operator bool() const { return ok(); }

    /// Empty on success.
    [[nodiscard]] std::string reason() const { return m_failure ? m_failure->reason : std::string(); }
    /// For handing a failure on to a caller with another result type.
    [[nodiscard]] Failure failure() const { return {reason()}; }

private:
    std::optional<Failure> m_failure;
};

/// A value, or the reason why there is none.
template <typename T>
class [[nodiscard]] Result {
public:
    Result(const T& value) : m_value(value) {}
    Result(T&& value) : m_value(std::move(value)) {}
    Result(Failure failure) : m_failure(std::move(failure)) {}

    [[nodiscard]] bool ok() const { return m_value.has_value(); }
    explicit operator bool() const { return ok(); }

    /// Empty on success.
    [[nodiscard]] const std::string& reason() const { return m_failure.reason; }
    /// For handing a failure on to a caller with another result type.
    [[nodiscard]] const Failure& failure() const { return m_failure; }

    T& operator*() & { return *m_value; }
    const T& operator*() const& { return *m_value; }
    T operator*() && { return std::move(*m_value); }
    T* operator->() { return &*m_value; }
    const T* operator->() const { return &*m_value; }

    [[nodiscard]] T valueOr(T fallback) const { return m_value.value_or(std::move(fallback)); }

private:
    std::optional<T> m_value;
    Failure m_failure;
};

} // namespace tessarine
