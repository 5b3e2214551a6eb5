/*
 * Turns the reason codes of the device's store into exceptions with a Japanese text for the log.
 * The overload is picked by the type of the reason, which matters as both enumerations have a
 * PurchasingUnavailable with the value 0 but a different text for it.
 */
#include "game/server/purchase_failure.h"

namespace Orvane {

namespace {

const char* GetErrorMessage(InitializationFailureReason reason)
{
    switch (reason) {
        case InitializationFailureReason::PurchasingUnavailable:
            return "端末の購入が許可されていない。";
        case InitializationFailureReason::NoProductsAvailable:
            return "有効なプロダクトがない。";
        case InitializationFailureReason::AppNotKnown:
            return "ストアがアプリケーションを認識していない。";
    }
    // Reached by a number that is none of the enumerators. Without a default in the switch,
    // compilers can warn when a new reason has no case.
    return "不明なエラーが発生した。";
}

const char* GetErrorMessage(PurchaseFailureReason reason)
{
    switch (reason) {
        case PurchaseFailureReason::PurchasingUnavailable:
            return "セキュリティの設定により、購入が無効になっている場合がある。";
        case PurchaseFailureReason::ExistingPurchasePending:
            return "すでに別の購入が決定している。";
        case PurchaseFailureReason::ProductUnavailable:
            return "購入システムから使用不可と報告された。";
        case PurchaseFailureReason::UserCancelled:
            return "ユーザーは購入を続行せず、キャンセルを選択した。";
        case PurchaseFailureReason::PaymentDeclined:
            return "決済に問題が発生した。これは Apple のプラットフォーム特有のもの。";
        case PurchaseFailureReason::DuplicateTransaction:
            return "すでに取引は正常に終了している。";
        // These two share a text, so the log can't tell them apart; FailureReason can.
        case PurchaseFailureReason::SignatureInvalid:
        case PurchaseFailureReason::Unknown:
            return "不明なエラーを検知した。";
    }
    return "不明なエラーが発生した。";
}

}

HostIAPInitializationFailureException::HostIAPInitializationFailureException(InitializationFailureReason reason)
    : HostIAPException(GetErrorMessage(reason))
{
}

// Keeps the reason beside the text, so that whoever catches it can decide by the code.
HostIAPPurchaseFailureException::HostIAPPurchaseFailureException(PurchaseFailureReason reason)
    : HostIAPException(GetErrorMessage(reason)), FailureReason(reason)
{
}

}
