package com.samsung.android.sdk.iap.lib.vo;

public class InboxVo extends PurchaseVo {
    public String getSubscriptionEndDate() { return "SubscriptionEndDate"; }
}
