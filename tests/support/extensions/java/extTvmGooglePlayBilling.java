package com.ideaworks3d.marmalade.extTvmGooglePlayBilling;

import stage.Stage;

public class extTvmGooglePlayBilling {
    public static extTvmGooglePlayBilling m_Activity = new extTvmGooglePlayBilling();

    public static class S3eBillingPurchase {
        public String m_OrderID, m_PackageID, m_ProductId, m_PurchaseToken, m_DeveloperPayload, m_JSON, m_Signature;
        public long m_PurchaseTime;
        public int m_PurchaseState;
    }

    public static class S3eBillingItemInfo {
        public String m_ProductID, m_Type, m_Price, m_Title, m_Description, m_PriceAmountMicros, m_PriceCurrencyCode;
    }

    public int extTvmGooglePlayBillingStart(String a) { return (int) Stage.number(a); }
    public void extTvmGooglePlayBillingStop() { Stage.called(); }
    public int extTvmGooglePlayBillingIsSupported() { return (int) Stage.number(); }
    public void extTvmGooglePlayBillingRequestPurchase(String a, boolean b, String c) { Stage.called(a, b, c); }
    public void extTvmGooglePlayBillingRequestProductInformation(String[] a, String[] b) { Stage.called(a, b); }
    public void extTvmGooglePlayBillingRestoreTransactions() { Stage.called(); }
    public void extTvmGooglePlayBillingConsumeItem(String a) { Stage.called(a); }

    public native void native_SETUP_FINISHED_CALLBACK(int a, String b);
    public native void native_SERVICE_DISCONNECTED_CALLBACK();
    public native void native_PURCHASE_CALLBACK(int a, String b, S3eBillingPurchase c);
    public native void native_LIST_PRODUCTS_CALLBACK(int a, String b, S3eBillingItemInfo[] c);
    public native void native_RESTORE_CALLBACK(int a, String b, S3eBillingPurchase[] c);
    public native void native_CONSUME_CALLBACK(int a, String b);
}
