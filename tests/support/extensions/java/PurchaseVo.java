package com.samsung.android.sdk.iap.lib.vo;

public class PurchaseVo extends ItemVo {
    public String getPaymentId() { return "PaymentId"; }
    public String getPurchaseDate() { return "PurchaseDate"; }
}
