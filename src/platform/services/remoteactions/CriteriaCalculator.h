#pragma once

#include "platform/services/remoteactions/CriteriaFieldFetcher.h"

namespace Harrowen::Platform::RemoteActions {

class MalformedCriteriaException : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Evaluates the criteria of rules. A criterion is a list of values and operators; operators begin with "$".
class CriteriaCalculator {
public:
    CriteriaCalculator(const CriteriaFieldFetcher& fieldFetcher, const EngineAnalytics& analytics)
        : fieldFetcher(fieldFetcher), analytics(analytics) {}

    /// Returns whether the criterion is met. Throws MalformedCriteriaException if it can't be evaluated.
    bool Calculate(const TriggerEvent& event, const std::vector<std::string>& tokens) const;

private:
    /// The first three take a list as their only operand.
    enum class Operators {
        Length,
        Max,
        Min,
        GreaterThan,
        LessThan,
        GreaterThanOrEqual,
        LessThanOrEqual,
        Equal,
        NotEqual,
        Contains,
        DoesNotContains
    };
    using Operands = std::vector<CriteriaOperand>;

    static bool IsOperator(const std::string& token) { return token.size() > 1 && token.front() == '$'; }
    static Operators GetOperator(const std::string& token);
    static bool IsUnaryOperator(Operators value) { return value < Operators::GreaterThan; }
    void ResolveOneOperation(std::vector<Operators>& operators, Operands& operands) const;
    CriteriaField DoUnaryOperation(Operators operation, const CriteriaOperand& operand) const;
    bool DoBinaryOperation(const CriteriaOperand& left, Operators operation, const CriteriaOperand& right) const;

    bool AreEqual(const CriteriaField& left, const CriteriaField& right) const;
    bool IsLess(const CriteriaField& left, const CriteriaField& right) const;
    bool IsGreater(const CriteriaField& left, const CriteriaField& right) const;
    /// Returns unordered if the values can't be compared. Sends an analytics event if their types differ.
    std::partial_ordering Compare(const CriteriaField& left, const CriteriaField& right, const char* symbol) const;

    const CriteriaFieldFetcher& fieldFetcher;
    const EngineAnalytics& analytics;
};

}  // namespace Harrowen::Platform::RemoteActions
