/*
 * Evaluates a criterion written in infix order with two stacks, one for operators and one for
 * operands. Calculate fetches values as it meets them, resolves list operators as soon as a
 * comparison follows, and resolves the rest from the back at the end. Comparisons go through
 * Compare, whose unordered result makes equal, less and greater all false. A malformed criterion
 * leaves by exception, whereas a missing value or a type mismatch just affects the result.
 */
#include "platform/services/remoteactions/CriteriaCalculator.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"

namespace Harrowen::Platform::RemoteActions {
namespace {

// The stack must not be empty; ResolveOneOperation checks the size before it calls this.
CriteriaOperand Pop(std::vector<CriteriaOperand>& operands) {
    CriteriaOperand last = std::move(operands.back());
    operands.pop_back();
    return last;
}

// The result refers into the operand, which must outlive it.
const CriteriaField& AsField(const CriteriaOperand& operand, const char* side) {
    if (const auto* field = std::get_if<CriteriaField>(&operand)) return *field;
    throw MalformedCriteriaException(std::string(side) + " operand should be a field");
}

const char* KindOf(const CriteriaField& field) {
    // In the order of the alternatives in CriteriaField::Value, because the variant's index
    // selects the name.
    constexpr const char* Kinds[] = {"NULL", "number", "boolean", "text"};
    return Kinds[field.Value.index()];
}

}  // namespace

CriteriaCalculator::Operators CriteriaCalculator::GetOperator(const std::string& token) {
    // The position of a word is cast to Operators, so this list and the enum must keep the same
    // order.
    constexpr std::string_view Words[] = {"$LENGTH", "$MAX", "$MIN", "$GT",       "$LT",       "$GEQ",
                                          "$LEQ",    "$EQ",  "$NEQ", "$CONTAINS", "$NCONTAINS"};
    const auto found = std::ranges::find(Words, token);
    if (found == std::end(Words)) throw MalformedCriteriaException("unknown operator: " + token);
    return Operators(found - Words);
}

bool CriteriaCalculator::Calculate(const TriggerEvent& event, const std::vector<std::string>& tokens) const {
    std::vector<Operators> operators;
    Operands operands;
    for (const std::string& token : tokens) {
        if (!IsOperator(token)) {
            operands.push_back(fieldFetcher.Fetch(token, event));
            continue;
        }
        // For "$MAX", "*list", "$GT", "5", the arrival of $GT resolves $MAX first, so the stack
        // holds the maximum when 5 is pushed. In "5", "$LT", "$MAX", "*list", both operators wait
        // until the end, where $MAX is on top and goes first.
        const Operators next = GetOperator(token);
        // Operators for lists are evaluated before the others.
        while (!operators.empty() && IsUnaryOperator(operators.back()) && !IsUnaryOperator(next)) {
            ResolveOneOperation(operators, operands);
        }
        operators.push_back(next);
    }
    while (!operators.empty()) ResolveOneOperation(operators, operands);
    // An empty criterion fails here, as does one with values that no operator joins.
    if (operands.size() != 1) throw MalformedCriteriaException("should have just one result operand");
    if (const bool* result = std::get_if<bool>(&operands.front())) return *result;
    // A lone value such as "true" is a CriteriaField, not the bool that a binary operator
    // produces, so it is rejected too.
    throw MalformedCriteriaException("should have bool result");
}

void CriteriaCalculator::ResolveOneOperation(std::vector<Operators>& operators, Operands& operands) const {
    const Operators operation = operators.back();
    operators.pop_back();
    if (IsUnaryOperator(operation)) {
        if (operands.empty()) throw MalformedCriteriaException("unary operator requires at least one operand");
        operands.push_back(DoUnaryOperation(operation, Pop(operands)));
        return;
    }
    if (operands.size() < 2) throw MalformedCriteriaException("binary operator requires at least two operands");
    // The right operand was pushed last and therefore comes off first. Swapping the two would
    // reverse $GT and $LT.
    const CriteriaOperand right = Pop(operands), left = Pop(operands);
    // The result is a plain bool, which AsField rejects as an operand. A criterion can thus
    // contain only one binary operator.
    operands.emplace_back(DoBinaryOperation(left, operation, right));
}

CriteriaField CriteriaCalculator::DoUnaryOperation(Operators operation, const CriteriaOperand& operand) const {
    const auto* fields = std::get_if<CriteriaFields>(&operand);
    if (!fields) {
        throw MalformedCriteriaException(std::string(Engine::EnumName(operation)) +
                                         "operator requires an list operand");
    }
    if (operation == Operators::Length) return {double(fields->size())};
    // The maximum or minimum of an empty list is a field without a value, not an error.
    if (fields->empty()) return {};
    const CriteriaField* best = &fields->front();
    for (const CriteriaField& field : *fields) {
        // The comparison is strict, so the first of several equal fields is kept.
        if (operation == Operators::Max ? IsGreater(field, *best) : IsLess(field, *best)) best = &field;
    }
    return *best;
}

bool CriteriaCalculator::DoBinaryOperation(const CriteriaOperand& left, Operators operation,
                                           const CriteriaOperand& right) const {
    using enum Operators;
    if (operation == Contains || operation == DoesNotContains) {
        const auto* fields = std::get_if<CriteriaFields>(&left);
        if (!fields) throw MalformedCriteriaException("left operand should be a list");
        const CriteriaField& wanted = AsField(right, "right");
        const bool isThere = std::ranges::any_of(*fields, [&](const auto& field) { return AreEqual(field, wanted); });
        // For an empty list, $CONTAINS gives false and $NCONTAINS gives true.
        return isThere == (operation == Contains);
    }
    const CriteriaField &a = AsField(left, "left"), &b = AsField(right, "right");
    switch (operation) {
        case GreaterThan:
            return IsGreater(a, b);
        case LessThan:
            return IsLess(a, b);
        case GreaterThanOrEqual:
            // Each part calls Compare, so fields of different types are reported twice, once with
            // "==" and once with ">".
            return AreEqual(a, b) || IsGreater(a, b);
        case LessThanOrEqual:
            return AreEqual(a, b) || IsLess(a, b);
        default:
            // Only Equal and NotEqual arrive here. Since unordered isn't equal, $NEQ is true for
            // different types and for a missing left value.
            return AreEqual(a, b) == (operation == Equal);
    }
}

bool CriteriaCalculator::AreEqual(const CriteriaField& left, const CriteriaField& right) const {
    return Compare(left, right, "==") == 0;
}
bool CriteriaCalculator::IsLess(const CriteriaField& left, const CriteriaField& right) const {
    return Compare(left, right, "<") < 0;
}
bool CriteriaCalculator::IsGreater(const CriteriaField& left, const CriteriaField& right) const {
    return Compare(left, right, ">") > 0;
}

std::partial_ordering CriteriaCalculator::Compare(const CriteriaField& left, const CriteriaField& right,
                                                  const char* symbol) const {
    // This check has to come first: two missing values are unordered, not equal. If only the right
    // one is missing, the left one counts as greater, so $GT is true.
    if (!left.HasValue()) return std::partial_ordering::unordered;
    if (!right.HasValue()) return std::partial_ordering::greater;
    if (left.Value.index() == right.Value.index()) {
        const auto* text = std::get_if<std::string>(&left.Value);
        // Numbers and booleans use the variant's own comparison, in which false is less than true.
        return text ? Engine::CompareText(*text, std::get<std::string>(right.Value)) : left.Value <=> right.Value;
    }
    analytics.SendEvent("ra:operation-type-mismatch", {{"operator", symbol},
                                                       {"left_field_type", KindOf(left)},
                                                       {"right_field_type", KindOf(right)},
                                                       {"left_field_value", left.ToString()},
                                                       {"right_field_value", right.ToString()}});
    return std::partial_ordering::unordered;
}

}  // namespace Harrowen::Platform::RemoteActions
